#include "tarnwick/game/ui/final/FinalView.h"

#include "engine/canvas/CanvasGroup.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(FinalView, _resultButton, _statisticsButton, _closeButton, _resultTabView, _statisticsTabView)
FIELDS(ResultTabView)
FIELDS(FinalStatisticsView)

void FinalView::WhenCreated() {
    // This group stays visible while the states fade out all other screens.
    ComponentExtensions::GetRequiredComponent<CanvasGroup>(Ref<Component>(this));
    _resultButton->Clicked().Add(this, &FinalView::ShowResultTab);
    _statisticsButton->Clicked().Add(this, &FinalView::ShowStatisticsTab);
    _closeButton->SetAction(Engine::Action<>(this, &FinalView::Close));
}

void FinalView::ShowTab(bool isResult) {
    _resultTabView->SetActive(isResult);
    _statisticsTabView->SetActive(!isResult);
    _resultButton->TargetGraphic()->SetEnabled(!isResult);
    _statisticsButton->TargetGraphic()->SetEnabled(isResult);
}

void FinalView::Close() {
    if (_closeHandler) _closeHandler();
}

void ResultTabView::WhenCreated() {
    for (const Ref<Transform>& child : GetTransform()->Children()) {
        if (child->GetComponent<View>()) child->GetObject()->SetActive(false);
    }
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
