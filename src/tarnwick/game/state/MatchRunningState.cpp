#include "tarnwick/game/state/MatchRunningState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/PersonalGameStatsView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"

namespace Vornhelm::Tarnwick::Game::State {

void MatchRunningState::Bind(const Ref<GameController>& controller) {
    _controller = controller;
    _personalStats = controller->GetGameView()->GetView<PersonalGameStatsView>();
    _teamStats = controller->GetGameView()->GetView<TeamGameStatsView>();
}

void MatchRunningState::Enter() {
    if (_personalStats->IsShown()) {
        _personalStats->SetTimeVisible(true);
        _personalStats->SetMarkLeaders(true);
        _personalStats->RefreshLeaderBoard();
    }
    if (_teamStats->IsShown()) _teamStats->SetTimeVisible(true);
    _strandedPlayerWatch.Begin();
    _controller->SpawnPlayer();
}

void MatchRunningState::Tick() {
    const double time = RemainingTime();
    if (_personalStats->IsShown()) _personalStats->SetTime(time);
    if (_teamStats->IsShown()) _teamStats->SetTime(time);
    _strandedPlayerWatch.TickInFight(*_controller);
}

void MatchRunningState::Leave() {
    StrandedPlayerWatch::End();
    _personalStats->Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::State
