#include "tarnwick/settings/GameSettingsStore.h"

namespace Vornhelm::Tarnwick::Settings::Game {

FIELDS(GameSettings, RegionCode, FpsCounter, SwitchWeaponOnPickup, FovType)

}  // namespace Vornhelm::Tarnwick::Settings::Game
