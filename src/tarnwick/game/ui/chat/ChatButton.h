#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// Opens the chat, as the M key does.
class ChatButton : public View, public PointerDownListener {
    REFLECTED(ChatButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }

    void OnPointerDown(const PointerEvent& event) override;

  protected:
    void EachFrame() override;

  private:
    Action<> _pressedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
