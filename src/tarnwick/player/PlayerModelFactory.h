#pragma once

#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/player/ArmsMaterial.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}

namespace Vornhelm::Tarnwick::Player {

class BipedMap;
class PlayerController;

/// Both models of one player.
struct PlayerModelLods {
    Ref<SkinnedMeshLodGroup> characterLods;
    Ref<SkinnedMeshLodGroup> armsLods;
};

/// Makes the players of one team, and keeps them between their lives: a copy of the prototype with arms and
/// with the character of a skin. The skin is the kind of the pool.
class PlayerModelFactory final
    : public KeyedObjectPool<std::string, Ref<PlayerController>, Ref<BipedMap>, PlayerModelLods> {
  public:
    /// Makes that many players of each skin.
    PlayerModelFactory(const Ref<PlayerController>& prototype, const std::string& armsName,
                       const PlayerCharacters& characters, int poolSize);

    const std::vector<std::string>& SkinNames() const { return _characters.skins; }
    /// One at random: of those with a free player, as long as there are any.
    std::string PickSkin();
    /// For all its players, after a change of the video settings.
    void ApplyMaximumLodLevel();

  protected:
    OrderedMap<std::string, Ref<BipedMap>> CreatePrototypes() override;
    void ConfigurePrototypes() override;
    void ConfigurePrototype(Ref<BipedMap>& character) override {}
    PoolEntry Create(const std::string& skin, Ref<BipedMap>& character) override;
    void ConfigureObject(const Ref<PlayerController>& player, PlayerModelLods& lods,
                         Ref<BipedMap>& character) override;

  private:
    const Ref<PlayerController> _prototype;
    const PlayerCharacters _characters;
    const std::string _armsName;
    Ref<BipedMap> _armsModel;
    AssetRef<ArmsMaterial> _armsMaterial;  // for the quality that the video settings ask for
};

}  // namespace Vornhelm::Tarnwick::Player
