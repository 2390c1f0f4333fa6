#pragma once

#include "tarnwick/settings/SettingsStore.h"

namespace Vornhelm::Tarnwick::Settings {

namespace Game {

enum class FieldOfViewType : int32_t { Standard = 0, Increased = 1 };
ENUM_NAMES(FieldOfViewType, Standard, Increased)

struct GameSettings {
    RECORD(GameSettings)
    /// Where matches are searched; empty as long as the player has not chosen.
    std::string RegionCode;
    bool FpsCounter = false;
    /// A picked-up weapon goes into the hands.
    bool SwitchWeaponOnPickup = true;
    FieldOfViewType FovType = FieldOfViewType::Standard;
};

}  // namespace Game

class GameSettingsStore : public SettingsStore<GameSettingsStore, Game::GameSettings> {
  public:
    static constexpr const char* Name = "game";
    explicit GameSettingsStore(std::shared_ptr<IJsonStore> storage) : SettingsStore(std::move(storage)) {}

    /// Of the first-person camera, in degrees. The "increased" one shows more of the weapon, not of the
    /// level.
    float FieldOfView() const {
        return Settings()->FovType == Game::FieldOfViewType::Standard ? 45.0f : 40.0f;
    }
};

}  // namespace Vornhelm::Tarnwick::Settings
