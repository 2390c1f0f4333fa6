#include "tarnwick/game/defuse/BombPlantedState.h"

#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

bool BombPlantedState::IsFinished() {
    constexpr double delay = 3;  // seconds; by then the bomb has exploded, unless the master is silent
    const auto bomb = Inventory::Bomb::BombManager::Instance();
    const double now = RoomService::Client().ServerTime();
    if (bomb->IsFinished()) return !bomb->IsDefused() || now - bomb->DefusedTime() >= _defusedWait;
    return PlayerProps::IsTeamEliminated(RoomService::Players(), Team::Ct) ||
           now > bomb->DetonationTime() + delay;
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
