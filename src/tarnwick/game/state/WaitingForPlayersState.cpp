#include "tarnwick/game/state/WaitingForPlayersState.h"

#include <algorithm>

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/PlayerProps.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/room/RoomService.h"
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
}

void WaitingForPlayersState::Tick() {
    // Players who all wait on one side would wait for ever: the last who came changes over.
    const RoomPlayers& players = RoomService::Players();
    const int tr = PlayerProps::CountTr(players), ct = PlayerProps::CountCt(players);
    if (std::min(tr, ct) > 0 || std::max(tr, ct) < 2) return;
    const RoomPlayers waiting = PlayerProps::FilterWithTeam(players);
    const RoomPlayer last = *std::ranges::max_element(waiting, {}, &Realtime::Player::ActorNumber);
    if (last->IsLocal()) _controller->ChooseTeam(TeamExtensions::Opposite(PlayerProps::GetTeam(last)));
}

bool WaitingForPlayersState::IsFinished() {
    const RoomPlayers& players = RoomService::Players();
    return PlayerProps::CountCt(players) > 0 && PlayerProps::CountTr(players) > 0;
}

void WaitingForPlayersState::Leave() {
    _stateView->Hide();
    _statisticsView->SetHeader("");
}

}  // namespace Vornhelm::Tarnwick::Game::State
