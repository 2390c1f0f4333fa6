#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// Something on the screen that can be shown and hidden: the base of many screens, dialogs, widgets and rows.
class View : public Component {
    REFLECTED(View, Component)

  public:
    /// Whether the view's own object is active, regardless of the objects above it.
    virtual bool IsShown() const;
    /// These activate and deactivate the view's object, unless it already is in that state.
    virtual void Show();
    virtual void Hide();
    void SetShown(bool shown);

    /// Raised with the new state by Show and Hide, but not if the object is activated or deactivated
    /// directly.
    Event<bool>& VisibilityChanged() { return _visibilityChanged; }
    void AddVisibilityChangedHandler(Action<bool> handler) { _visibilityChanged.Add(std::move(handler)); }
    void RemoveVisibilityChangedHandler(const Action<bool>& handler) { _visibilityChanged.Remove(handler); }

  protected:
    virtual void OnVisibilityChanged(bool shown);

  private:
    Event<bool> _visibilityChanged;
};

}  // namespace Vornhelm::Tarnwick::UI

/// Screens in all namespaces use views, dialogs and tabs.
namespace Vornhelm::Tarnwick {
using namespace UI;
}
