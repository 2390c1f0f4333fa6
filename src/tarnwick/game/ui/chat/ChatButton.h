#pragma once

#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// Opens the chat, as the key M does.
class ChatButton : public View {
    REFLECTED(ChatButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }

  private:
    Action<> _pressedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
