#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

/// The player's team hears him for as long as he holds it, as with the key V.
class VoiceButton : public View {
    REFLECTED(VoiceButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

  private:
    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice
