#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::UI {

/// Something on the screen that can be shown and hidden: the base of every screen, dialog, widget and row.
class View : public Component {
    REFLECTED(View, Component)

  public:
    /// Whether its own object is active, whatever the objects above it are.
    virtual bool IsShown() const;
    /// Switches its object on or off. Nothing happens when that changes nothing.
    virtual void Show();
    virtual void Hide();
    void SetShown(bool shown);

    /// Raised by Show and Hide with the new state; not when the object is switched in any other way.
    Event<bool>& VisibilityChanged() { return _visibilityChanged; }
    void AddVisibilityChangedHandler(Action<bool> handler) { _visibilityChanged.Add(std::move(handler)); }
    void RemoveVisibilityChangedHandler(const Action<bool>& handler) { _visibilityChanged.Remove(handler); }

  protected:
    virtual void OnVisibilityChanged(bool shown);

  private:
    Event<bool> _visibilityChanged;
};

}  // namespace Vornhelm::Tarnwick::UI

/// Screens everywhere speak of views, dialogs and tabs.
namespace Vornhelm::Tarnwick {
using namespace UI;
}
