#include "tarnwick/game/state/StatisticsState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::State {

void StatisticsState::Bind(const Ref<GameController>& controller) {
    _controller = controller;
    _statisticsView = controller->GetGameView()->GetView<UI::StatisticsView>();
}

void StatisticsState::Enter() {
    const Realtime::Room& room = RoomService::CurrentRoom();
    const FinalWinTeam result = RoomProps::GetFinalWinTeam(room);
    _statisticsView->SetPlayers(RoomProps::GetFinalPlayers(room));
    _statisticsView->SetCtScore(RoomProps::GetTeamScore(room, Team::Ct));
    _statisticsView->SetTrScore(RoomProps::GetTeamScore(room, Team::Tr));

    const LocalizationTerms::Text text =
        result.IsDraw() ? LocalizationTerms::RoundStates::Text2() : LocalizationTerms::RoundStates::Text1();
    if (result.IsDraw() || result.Team() == Team::Ct) _statisticsView->ShowCtWin(text.value_or(""));
    if (result.IsDraw() || result.Team() != Team::Ct) _statisticsView->ShowTrWin(text.value_or(""));
    _statisticsView->Show();
}

}  // namespace Vornhelm::Tarnwick::Game::State
