#include "tarnwick/game/defuse/BombPlantedState.h"

#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

using State::GameRpcHelper;

void BombPlantedState::Enter() {
    GameRpcHelper::Instance()->ResetCallback();
}

bool BombPlantedState::IsFinished() {
    const auto bomb = Inventory::Bomb::BombManager::Instance();
    if (!bomb->IsFinished()) {
        return PlayerProps::IsTeamEliminated(RoomService::Players(), Team::Ct) &&
               GameRpcHelper::Instance()->RequestCallback();
    }
    return !bomb->IsDefused() || RoomService::Client().ServerTime() - bomb->DefusedTime() >= _defusedWait;
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
