#include "tarnwick/game/state/StartingState.h"

#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game::State {

using Tarnwick::Controls::PlayerControls;

void StartingState::Bind(const Ref<GameController>& controller) {
    _stateView = controller->GetGameView()->GetView<GameStateView>();
}

void StartingState::Enter() {
    _stateView->Show();
    PlayerControls::Instance()->LockMovementAndFire(this);
    PlayerControls::Instance()->LockActions(this);
}

void StartingState::Tick() {
    _stateView->SetText(LocalizationTerms::MatchHud::Text3().value_or("") + " " +
                        TimeFormat::SecondsText(RemainingTime()));
}

void StartingState::Leave() {
    PlayerControls::Instance()->UnlockMovementAndFire(this);
    PlayerControls::Instance()->UnlockActions(this);
    _stateView->Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::State
