#pragma once

#include "tarnwick/core/Singleton.h"

namespace Engine {
class Animator;
}
namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}

namespace Vornhelm::Tarnwick::Player {

class BipedMap;

/// Holds the models that are not needed: each player's arms or character, depending on the view, and both if
/// the player is out of sight or in the pool. They are neither drawn nor animated there.
class PlayerTrash : public LazySingleton<PlayerTrash> {
    REFLECTED(PlayerTrash, LazySingleton<PlayerTrash>)

  public:
    /// Called once for each model, while it is a child of its player. Throws MissingComponentException unless
    /// it has an Animator and a SkinnedMeshLodGroup.
    void Register(const Ref<BipedMap>& model);
    /// Detaches the model from its player, and keeps its local transform. Throws KeyNotFoundError for an
    /// unknown model.
    void Park(const Ref<BipedMap>& model);
    void Restore(const Ref<BipedMap>& model);

  private:
    struct Entry {
        Ref<Engine::Animator> Animator;
        Ref<SkinnedMeshLodGroup> LodGroup;
        Ref<Transform> Parent;
    };
    void Move(const Ref<BipedMap>& model, const Ref<Transform>& parent, bool isShown);

    OrderedMap<Ref<BipedMap>, Entry> _models;
};

}  // namespace Vornhelm::Tarnwick::Player
