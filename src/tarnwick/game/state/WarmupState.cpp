#include "tarnwick/game/state/WarmupState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game::State {

void WarmupState::Bind(const Ref<GameController>& controller) {
    _controller = controller;
    _stateView = controller->GetGameView()->GetView<GameStateView>();
}

void WarmupState::Enter() {
    _stateView->Show();
}

void WarmupState::Tick() {
    _stateView->SetText(LocalizationTerms::MatchHud::Text2().value_or("") + " " +
                        TimeFormat::MinutesSeconds(RemainingTime()));
}

bool WarmupState::IsFinished() {
    const RoomPlayers& players = RoomService::Players();
    return IsTimeOver() ||
           PlayerProps::CountCt(players) + PlayerProps::CountTr(players) >= _controller->MaxPlayers();
}

void WarmupState::Leave() {
    _stateView->Hide();
    const RoomPlayer& player = RoomService::Client().LocalPlayer();
    PlayerProps::ResetKills(player);
    PlayerProps::ResetAssists(player);
    PlayerProps::ResetDeaths(player);
    PlayerProps::ResetScore(player);
}

}  // namespace Vornhelm::Tarnwick::Game::State
