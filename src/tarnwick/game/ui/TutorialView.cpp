#include "tarnwick/game/ui/TutorialView.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(TutorialView, _closeButton)

void TutorialView::WhenCreated() {
    _closeButton->Clicked().Add(this, &TutorialView::Close);
    _closeButton->GetObject()->SetActive(false);
    StartRoutine(CloseButtonRoutine());
    GetTransform()->SetAsLastSibling();
}

Routine TutorialView::CloseButtonRoutine() {
    co_yield Wait::Seconds(12.5f);
    _closeButton->GetObject()->SetActive(true);
}

}  // namespace Vornhelm::Tarnwick::Game::UI
