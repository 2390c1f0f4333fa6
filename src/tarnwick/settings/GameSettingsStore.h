#pragma once

#include "tarnwick/settings/SettingsStore.h"

namespace Vornhelm::Tarnwick::Settings {

namespace Game {

enum class FieldOfViewType : int32_t { Standard = 0, Increased = 1 };
ENUM_NAMES(FieldOfViewType, Standard, Increased)

struct GameSettings {
    RECORD(GameSettings)
    /// The region in which to search for matches. Empty until the player has chosen one.
    std::string RegionCode;
    bool FpsCounter = false;
    /// Whether the player switches to a picked-up weapon if its slot comes before the one in hand.
    bool SwitchWeaponOnPickup = true;
    FieldOfViewType FovType = FieldOfViewType::Standard;
};

}  // namespace Game

class GameSettingsStore : public SettingsStore<GameSettingsStore, Game::GameSettings> {
  public:
    static constexpr const char* Name = "game";
    explicit GameSettingsStore(std::shared_ptr<IJsonStore> storage) : SettingsStore(std::move(storage)) {}

    /// Returns the field of view of the camera that draws the arms and the weapon, in degrees. The
    /// "increased" one is narrower: it makes the weapon larger, and does not change the view of the level.
    float FieldOfView() const {
        return Settings()->FovType == Game::FieldOfViewType::Standard ? 45.0f : 40.0f;
    }
};

}  // namespace Vornhelm::Tarnwick::Settings
