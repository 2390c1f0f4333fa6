#include "tarnwick/game/defuse/RoundRunningState.h"

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/weapons/bomb/BombManager.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

void RoundRunningState::Bind(const Ref<GameController>& controller) {
    _controller = controller.As<DefuseController>();
    _teamStats = controller->GetGameView()->GetView<TeamGameStatsView>();
}

Realtime::Table RoundRunningState::CreateStateProperties() {
    Realtime::Table properties = GameState::CreateStateProperties();
    RoomProps::WriteRoundStartTime(properties,
                                   RoomService::Client().ServerTime() - _controller->RoundStartingTime());
    return properties;
}

void RoundRunningState::Enter() {
    PlayerProps::ResetRoundAssists(GameController::GetLocalRoomPlayer());
    PlayerProps::ResetRoundKills(GameController::GetLocalRoomPlayer());
    _teamStats->SetTimeVisible(true);
    _teamStats->SetCriticalTime(false);
    _teamStats->RefreshPlayers();
    _controller->StartBuyPeriod();
}

void RoundRunningState::Tick() {
    _teamStats->SetTime(RemainingTime());
}

bool RoundRunningState::IsFinished() {
    if (Inventory::Bomb::BombManager::Instance()->IsBombPlanted()) return true;
    const RoomPlayers& players = RoomService::Players();
    return IsTimeOver() || PlayerProps::IsTeamEliminated(players, Team::Tr) ||
           PlayerProps::IsTeamEliminated(players, Team::Ct);
}

}  // namespace Vornhelm::Tarnwick::Game::Defuse
