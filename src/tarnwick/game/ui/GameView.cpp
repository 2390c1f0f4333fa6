#include "tarnwick/game/ui/GameView.h"

#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameView)

void GameView::WhenCreated() {
    _canvasGroup = ComponentExtensions::GetRequiredComponent<CanvasGroup>(Ref<Component>(this));
}

Routine GameView::InitializeRoutine() {
    _isInitialized = true;
    RegisterViews(true);
    co_yield Wait::Frame();
    RegisterViews(false);
    _propertiesViews = GetObject()->FindAllInDescendants<IPropertiesView>(true);
}

void GameView::RegisterViews(bool active) {
    for (const Ref<Transform>& child : GetTransform()->Children()) {
        const Ref<View> view = child->GetComponent<View>();
        if (!view) continue;
        _views.Set(&view->GetType(), view);
        child->GetObject()->SetActive(active);
    }
}

void GameView::CheckInitialized() const {
    if (!_isInitialized) throw InvalidOperationError("the views of the match have not been set up yet");
}

const Ref<View>& GameView::FindView(const Type& type) const {
    CheckInitialized();
    const Ref<View>* const view = _views.Find(&type);
    if (!view) throw KeyNotFoundError("the match has no " + type.Name());
    return *view;
}

void GameView::DispatchPropertiesChanged(const RoomPlayer& player, const Realtime::TableRef& changes) {
    CheckInitialized();
    for (const Ref<IPropertiesView>& view : _propertiesViews) {
        if (!view.As<View>()->IsShown()) continue;
        if (!changes) {
            view->RefreshAll();
        } else if (std::ranges::any_of(view->PropertyKeys(),
                                       [&](const std::string& key) { return changes->Contains(key); })) {
            view->OnPlayerPropertiesChanged(player, *changes);
        }
    }
}

}  // namespace Vornhelm::Tarnwick::Game
