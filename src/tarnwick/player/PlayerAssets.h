#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/ArmsMaterial.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick::Player {

class BipedMap;
class PlayerController;

/// Finds what players are made of. A missing asset raises ResourceNotFoundError.
class PlayerAssets {
  public:
    static Ref<PlayerController> LoadPlayerPrototype();
    /// By the name that stands in a LevelDefinition, like "CtArms".
    static Ref<BipedMap> LoadArmsModel(const std::string& armsName);
    /// For the quality that the player's video settings ask for.
    static AssetRef<ArmsMaterial> LoadArmsMaterial(const std::string& armsName);
    /// The model of each skin, in the order of the skins.
    static OrderedMap<std::string, Ref<BipedMap>> LoadCharacterModels(const PlayerCharacters& characters);

    // --- The name under which a player is instantiated in the room: "Tr_r1" ---

    struct Model {
        Game::Team team = Game::Team::None;
        std::string skin;
    };
    static std::string MakeModelId(Game::Team team, const std::string& skin);
    /// InvalidOperationError unless the id has exactly two parts, ArgumentError for a team that there is not.
    static Model ParseModelId(const std::string& id);
};

}  // namespace Vornhelm::Tarnwick::Player
