#pragma once

#include "engine/canvas/CanvasGroup.h"
#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// The root of all screens and displays of a match: its children in the scene GameView. Whoever needs one
/// asks for it by its type: `controller->GetGameView()->GetView<WinnersView>()`.
class GameView : public View {
    REFLECTED(GameView, View)

  public:
    /// Sets all views up. They are active for one frame, in which they are created, and hidden afterwards.
    Routine InitializeRoutine();

    /// Only exactly that type, not a class that derives from it; of several the last one. KeyNotFoundError
    /// when there is none, InvalidOperationError before the set-up.
    template <class T>
    Ref<T> GetView() const {
        return FindView(T::StaticType()).template As<T>();
    }

    /// Fades all views of the match together: the end of a match hides them behind its own screens.
    const Ref<CanvasGroup>& GetCanvasGroup() const { return _canvasGroup; }
    void SetCanvasGroup(const Ref<CanvasGroup>& group) { _canvasGroup = group; }

    /// Tells the shown views that one player's properties have changed; without changes all of them start
    /// anew.
    void DispatchPropertiesChanged(const RoomPlayer& player, const Realtime::TableRef& changes);

  protected:
    void WhenCreated() override;

  private:
    const Ref<View>& FindView(const Type& type) const;
    void CheckInitialized() const;
    /// Registers the children that are views, and switches them.
    void RegisterViews(bool active);

    Ref<CanvasGroup> _canvasGroup;
    OrderedMap<const Type*, Ref<View>> _views;
    std::vector<Ref<IPropertiesView>> _propertiesViews;
    bool _isInitialized = false;
};

}  // namespace Vornhelm::Tarnwick::Game
