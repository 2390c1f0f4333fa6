#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game {

/// Opens the private messages from the pause screen, and shows how many are unread. Hidden until their screen
/// has loaded.
class MessagesButton : public View, public PointerDownListener {
    REFLECTED(MessagesButton, View)

  public:
    const Action<>& ClickHandler() const { return _clickHandler; }
    void SetClickHandler(Action<> handler) { _clickHandler = std::move(handler); }
    void SetUnreadCount(int count);

    void OnPointerDown(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _messagesCountText;
    Ref<Image> _messagesImage, _defaultImage;

    Action<> _clickHandler;
};

/// Part of the pause button. While there are unread messages, it shows their number instead of the usual
/// picture.
class MessagesPauseButton : public View {
    REFLECTED(MessagesPauseButton, View)

  public:
    void SetUnreadCount(int count);

  protected:
    void WhenCreated() override { SetUnreadCount(0); }

  private:
    Ref<Label> _messagesCountText;
    Ref<Image> _messagesImage, _pauseImage;
};

}  // namespace Vornhelm::Tarnwick::Game
