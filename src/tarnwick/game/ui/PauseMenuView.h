#pragma once

#include "engine/input/Key.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// A titled column of buttons, each of which may also have a key.
class PauseMenuView : public View {
    REFLECTED(PauseMenuView, View)

  public:
    void SetTitle(const std::string& title);
    /// Below the items before it; none is ever taken away. Of two with the same key the later one gets it.
    void AddItem(const std::string& text, const Action<>& clicked, Key key = Key::None);
};

}  // namespace Vornhelm::Tarnwick::Game
