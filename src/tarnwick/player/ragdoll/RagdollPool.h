#pragma once

#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}

namespace Vornhelm::Tarnwick::Player {

class BipedMap;
class RagdollController;
class RagdollParameters;

struct RagdollLods {
    Ref<SkinnedMeshLodGroup> lods;
};

/// The bodies of a team's dead players, by skin. All are created in advance.
class RagdollPool : public KeyedObjectPool<std::string, Ref<RagdollController>, Ref<BipedMap>, RagdollLods> {
  public:
    RagdollPool(const PlayerCharacters& characters, int poolSize, bool autoDestroy);

    void ReturnToPool(const Ref<RagdollController>& ragdoll) override;
    void ApplyMaximumLodLevel();

  protected:
    OrderedMap<std::string, Ref<BipedMap>> CreatePrototypes() override;
    void ConfigurePrototype(Ref<BipedMap>& character) override {}
    PoolEntry Create(const std::string& skin, Ref<BipedMap>& character) override;
    void ConfigureObject(const Ref<RagdollController>& ragdoll, RagdollLods& lods,
                         Ref<BipedMap>& character) override {}

  private:
    PlayerCharacters _characters;
    Ref<BipedMap> _template;
    AssetRef<RagdollParameters> _parameters;
    bool _autoDestroy;
};

}  // namespace Vornhelm::Tarnwick::Player
