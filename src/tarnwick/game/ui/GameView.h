#pragma once

#include "engine/canvas/CanvasGroup.h"
#include "tarnwick/game/ui/IPropertiesView.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// The root of all views of a match, which are its children in the scene GameView. Get a view by its type:
/// `controller->GetGameView()->GetView<WinnersView>()`.
class GameView : public View {
    REFLECTED(GameView, View)

  public:
    /// Sets up all views. They are active for one frame, in which they are created, and hidden afterwards.
    Routine InitializeRoutine();

    /// Returns the view of exactly that type, not of a derived one; the last one if there are several. Throws
    /// KeyNotFoundError if there is none, and InvalidOperationError before the set-up.
    template <class T>
    Ref<T> GetView() const {
        return FindView(T::StaticType()).template As<T>();
    }

    /// Fades all views of the match except `FinalView`. This hides them at the end of the match.
    const Ref<CanvasGroup>& GetCanvasGroup() const { return _canvasGroup; }
    void SetCanvasGroup(const Ref<CanvasGroup>& group) { _canvasGroup = group; }

    /// Tells the visible views that a property they show has changed for a player. Without `changes`, all
    /// visible views refresh completely.
    void DispatchPropertiesChanged(const RoomPlayer& player, const Realtime::TableRef& changes);

  protected:
    void WhenCreated() override;

  private:
    const Ref<View>& FindView(const Type& type) const;
    void CheckInitialized() const;
    /// Registers the children that are views, and activates or deactivates them.
    void RegisterViews(bool active);

    Ref<CanvasGroup> _canvasGroup;
    OrderedMap<const Type*, Ref<View>> _views;
    std::vector<Ref<IPropertiesView>> _propertiesViews;
    bool _isInitialized = false;
};

}  // namespace Vornhelm::Tarnwick::Game
