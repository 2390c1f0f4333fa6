#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// What a tab bar needs of the screen behind one of its buttons.
class TabControllerInterface {
  public:
    virtual ~TabControllerInterface() = default;

    /// Once, when the tab is added. It ends hidden.
    virtual void Init() = 0;
    virtual void Open() = 0;
    virtual void Close() = 0;
    /// Asks whether the tab may be closed. It answers once: at once, or later when it asks the player first.
    virtual void RequestClose(Action<bool> answer) = 0;
    /// Opens over the current tab and leaves that one open.
    virtual bool IsOverlay() const = 0;

    /// The number on the tab's button; none for 0.
    virtual int BadgeCount() const = 0;
    virtual Event<>& BadgeCountChanged() = 0;
};

}  // namespace Vornhelm::Tarnwick
