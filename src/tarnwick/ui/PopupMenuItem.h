#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// An entry of a popup menu. Menus tell by the object itself which one was chosen.
class PopupMenuItem {
  public:
    /// ArgumentNullError without a text.
    explicit PopupMenuItem(std::optional<std::string> text) {
        if (!text) throw ArgumentNullError("a menu item needs a text");
        _text = std::move(*text);
    }
    virtual ~PopupMenuItem() = default;

    const std::string& Text() const { return _text; }

  private:
    std::string _text;
};
using PopupMenuItemRef = std::shared_ptr<PopupMenuItem>;

}  // namespace Vornhelm::Tarnwick
