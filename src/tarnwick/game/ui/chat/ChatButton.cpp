#include "tarnwick/game/ui/chat/ChatButton.h"

#include "engine/input/Input.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatButton)

void ChatButton::OnPointerDown(const PointerEvent& event) {
    if (_pressedHandler) _pressedHandler();
}

void ChatButton::EachFrame() {
    if (_pressedHandler && Input::WasPressed(Key::M)) _pressedHandler();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
