#include "tarnwick/game/state/LevelUpState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/LevelUpView.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::State {

void LevelUpState::Bind(const Ref<GameController>& controller) {
    MatchEndState::Bind(controller);
    _controller = controller;
    _levelUpView = FinalView()->GetResultTab<UI::Final::LevelUpView>();
    _levelUpView->Hide();
}

void LevelUpState::Enter() {
    MatchEndState::Enter();
    _levelUpView->Show(_controller->GetLevelUpXp());
    _controller->ClaimExperience();
    _controller->RaiseMatchEnded();
}

void LevelUpState::Leave() {
    if (RoomProps::GetStateId(RoomService::CurrentRoom()) != StateIds::Reward) _levelUpView->Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::State
