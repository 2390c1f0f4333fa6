#include "tarnwick/game/state/LevelUpState.h"

#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/LevelUpView.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Game::State {

void LevelUpState::Bind(const Ref<GameController>& controller) {
    MatchEndState::Bind(controller);
    _controller = controller;
    _levelUpView = FinalView()->GetResultTab<UI::Final::LevelUpView>();
    _levelUpView->Hide();
}

void LevelUpState::Enter() {
    using namespace ServiceProtocol;
    MatchEndState::Enter();
    const int experience = _controller->GetLevelUpXp();
    _levelUpView->Show(experience);
    Detach(MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchXp}, {Key::Experience, experience}}));
    _controller->RaiseMatchEnded();
}

void LevelUpState::Leave() {
    _levelUpView->Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::State
