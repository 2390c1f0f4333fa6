#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/ArmsMaterial.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick::Player {

class BipedMap;
class PlayerController;

/// Loads the assets that players are made of. Throws ResourceNotFoundException if one is missing.
class PlayerAssets {
  public:
    static Ref<PlayerController> LoadPlayerPrototype();
    /// `armsName` comes from a LevelDefinition: "CtArms", for example.
    static Ref<BipedMap> LoadArmsModel(const std::string& armsName);
    /// Loads the material for the quality set in the video settings.
    static AssetRef<ArmsMaterial> LoadArmsMaterial(const std::string& armsName);
    /// Returns the model of each skin, in the order of the skins.
    static OrderedMap<std::string, Ref<BipedMap>> LoadCharacterModels(const PlayerCharacters& characters);

    // --- The name under which a player is instantiated in the room, such as "Tr_r1" ---

    struct Model {
        Game::Team team = Game::Team::None;
        std::string skin;
    };
    static std::string MakeModelId(Game::Team team, const std::string& skin);
    /// Throws InvalidOperationError unless the id has exactly two parts, and ArgumentError if there is no
    /// such team.
    static Model ParseModelId(const std::string& id);
};

}  // namespace Vornhelm::Tarnwick::Player
