#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A tab bar's interface to the screens behind its buttons.
class TabControllerInterface {
  public:
    virtual ~TabControllerInterface() = default;

    /// Called once, when the tab is added. Leaves the screen hidden.
    virtual void Init() = 0;
    virtual void Open() = 0;
    virtual void Close() = 0;
    /// Asks whether the tab may be closed. The answer comes once: immediately, or later if the player is
    /// asked first.
    virtual void RequestClose(Action<bool> answer) = 0;
    /// Whether the screen opens over the current tab, which stays open.
    virtual bool IsOverlay() const = 0;

    /// Returns the number on the tab's button, or 0 for none.
    virtual int BadgeCount() const = 0;
    virtual Event<>& BadgeCountChanged() = 0;
};

}  // namespace Vornhelm::Tarnwick
