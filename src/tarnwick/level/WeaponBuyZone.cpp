#include "tarnwick/level/WeaponBuyZone.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

FIELDS(WeaponBuyZone, _team)

}  // namespace Vornhelm::Tarnwick::Game::Defuse
