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

/// Keeps the models that do not stand for their players now: the arms of those who are seen from outside, and
/// everything behind a wall. There they are neither drawn nor animated.
class PlayerTrash : public LazySingleton<PlayerTrash> {
    REFLECTED(PlayerTrash, LazySingleton<PlayerTrash>)

  public:
    /// Once for each model, while it is below its player. MissingComponentException unless it has an Animator
    /// and a SkinnedMeshLodGroup.
    void Register(const Ref<BipedMap>& model);
    /// Away from its player; its place in relation to him is kept. KeyNotFoundError for an unknown model.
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
