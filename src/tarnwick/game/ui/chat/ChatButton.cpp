#include "tarnwick/game/ui/chat/ChatButton.h"

#include "engine/input/Input.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

FIELDS(ChatButton)

void ChatButton::OnPointerDown(const PointerEvent& event) {
    if (_pressedHandler) _pressedHandler();
}

void ChatButton::EachFrame() {
    if (Input::WasPressed(Key::M) && UiUtils::IsReachable(*this)) OnPointerDown({});
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
