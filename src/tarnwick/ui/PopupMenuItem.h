#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// An entry of a popup menu. To find out which one was chosen, compare the object with those that were added.
class PopupMenuItem {
  public:
    /// Throws ArgumentNullError if there is no text.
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
