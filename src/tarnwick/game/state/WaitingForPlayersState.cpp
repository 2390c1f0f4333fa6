#include "tarnwick/game/state/WaitingForPlayersState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::State {

void WaitingForPlayersState::Bind(const Ref<GameController>& controller) {
    _controller = controller;
    _stateView = controller->GetGameView()->GetView<GameStateView>();
    _statisticsView = controller->GetGameView()->GetView<UI::StatisticsView>();
}

void WaitingForPlayersState::Enter() {
    const std::string text = LocalizationTerms::MatchHud::Text1().value_or("");
    _stateView->Show();
    _stateView->SetText(text);
    _statisticsView->SetHeader(text);
    _strandedPlayerWatch.Begin();
}

void WaitingForPlayersState::Tick() {
    _controller->FillEmptyTeam();
    _strandedPlayerWatch.Tick(*_controller);
}

bool WaitingForPlayersState::IsFinished() {
    return GameController::BothTeamsHavePlayers();
}

void WaitingForPlayersState::Leave() {
    StrandedPlayerWatch::End();
    _stateView->Hide();
    _statisticsView->SetHeader("");
}

}  // namespace Vornhelm::Tarnwick::Game::State
