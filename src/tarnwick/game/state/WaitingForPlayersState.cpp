#include "tarnwick/game/state/WaitingForPlayersState.h"

#include "engine/scene/Clock.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"
#include "tarnwick/player/PlayerProps.h"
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
    _lastCompany = _missesSince = Clock::Time();
}

void WaitingForPlayersState::Tick() {
    constexpr float patience = 10;  // seconds: a friend may be on his way to him
    // A phone may load for half a minute, and lose its connection meanwhile. Who has chosen no side by then,
    // or the same one and does not go over, may never do it.
    constexpr float patienceWithNewcomers = 60;
    _controller->FillEmptyTeam();
    const Realtime::Room& room = RoomService::CurrentRoom();
    if (RoomProps::GetRoomAccess(room) != RoomAccess::Public) return;
    const bool hasChosen = PlayerProps::HasTeam(GameController::GetLocalRoomPlayer());
    const bool isAlone = room.players.size() == 1 && room.expectedUsers.empty();
    // What he writes or sets up meanwhile would be lost.
    const bool isBusy = hasChosen && _controller->Controls()->IsInputLocked();
    const bool hasOthersElsewhere = RoomClient::HasOthersElsewhere();

    const float now = Clock::Time();
    if (isBusy || !isAlone) _lastCompany = now;
    if (isBusy || !hasChosen || !hasOthersElsewhere) _missesSince = now;
    const bool isPatient = now - _lastCompany <= patience && now - _missesSince <= patienceWithNewcomers;
    if (hasOthersElsewhere && !isPatient) GameManager::Instance()->JoinOthers();
}

bool WaitingForPlayersState::IsFinished() {
    const RoomPlayers& players = RoomService::Players();
    return PlayerProps::CountCt(players) > 0 && PlayerProps::CountTr(players) > 0;
}

void WaitingForPlayersState::Leave() {
    RoomService::Client().SetWantedRooms({});  // he stays
    _stateView->Hide();
    _statisticsView->SetHeader("");
}

}  // namespace Vornhelm::Tarnwick::Game::State
