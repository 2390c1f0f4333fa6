#include "tarnwick/game/ui/radar/RadarManager.h"

namespace Vornhelm::Tarnwick::Game::Radar {

FIELDS(RadarManager)

void RadarManager::BindPlayer(const Ref<Player::PlayerController>& player) {}
void RadarManager::RegisterWeaponDrawer(const std::shared_ptr<IRadarWeaponDrawer>& drawer) {}

}  // namespace Vornhelm::Tarnwick::Game::Radar
