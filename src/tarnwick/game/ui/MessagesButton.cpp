#include "tarnwick/game/ui/MessagesButton.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(MessagesButton, _messagesCountText, _messagesImage, _defaultImage)
FIELDS(MessagesPauseButton, _messagesCountText, _messagesImage, _pauseImage)

namespace {

/// Shows a number with its picture, or a different picture if there is nothing to count.
void ShowCount(int count, const Ref<Label>& text, const Ref<Image>& picture,
               const Ref<Image>& defaultPicture) {
    text->GetObject()->SetActive(count > 0);
    picture->GetObject()->SetActive(count > 0);
    defaultPicture->GetObject()->SetActive(count <= 0);
    if (count > 0) text->SetText(Engine::ToText(count));
}

}  // namespace

void MessagesButton::WhenCreated() {
    SetUnreadCount(0);
    Hide();
}
void MessagesButton::SetUnreadCount(int count) {
    ShowCount(count, _messagesCountText, _messagesImage, _defaultImage);
}
void MessagesButton::OnPointerDown(const PointerEvent& event) {
    if (_clickHandler) _clickHandler();
}

void MessagesPauseButton::SetUnreadCount(int count) {
    ShowCount(count, _messagesCountText, _messagesImage, _pauseImage);
}

}  // namespace Vornhelm::Tarnwick::Game
