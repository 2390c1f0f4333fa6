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

/// The levels of detail of a player's two models.
struct PlayerModelLods {
    Ref<SkinnedMeshLodGroup> characterLods;
    Ref<SkinnedMeshLodGroup> armsLods;
};

/// Creates the players of one team and pools them between their lives. Each is a copy of the prototype with
/// arms and a character in one of the skins. The pool's key is the skin.
class PlayerModelFactory final
    : public KeyedObjectPool<std::string, Ref<PlayerController>, Ref<BipedMap>, PlayerModelLods> {
  public:
    /// Creates `poolSize` players for each skin.
    PlayerModelFactory(const Ref<PlayerController>& prototype, const std::string& armsName,
                       const PlayerCharacters& characters, int poolSize);

    const std::vector<std::string>& SkinNames() const { return _characters.skins; }
    /// Returns a random skin, one with a free player if possible.
    std::string PickSkin();
    /// Reduces the detail of all its players to what the video settings allow.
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
    AssetRef<ArmsMaterial> _armsMaterial;  // for the quality set in the video settings
};

}  // namespace Vornhelm::Tarnwick::Player
