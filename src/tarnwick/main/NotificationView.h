#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendUser.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main {

/// A banner that covers part of the menu for a few seconds when another player has sent a message or a friend
/// request:
///
///     _notificationView->ShowMessage(sender, text);
///     _notificationView->SetClickAction([this] { … });
class NotificationView : public View {
    REFLECTED(NotificationView, View)

  public:
    using UserRef = std::shared_ptr<Brannic::BackendUser>;

    void ShowMessage(const UserRef& player, const std::string& text);
    void ShowFriendRequest(const UserRef& player);

    /// Called when the banner's button is clicked, until another action is set.
    const Action<>& ClickAction() const { return _clickAction; }
    void SetClickAction(Action<> action) { _clickAction = std::move(action); }

    /// Shows the banner for a few seconds from now, in front of its siblings.
    void Show() override;

  protected:
    void WhenCreated() override;

  private:
    void ShowPlayerNotification(const UserRef& player);
    void OnActionClicked();

    Ref<RawImage> _avatarImage;
    Ref<Label> _nameText, _actionText;
    Ref<Button> _actionButton, _closeButton;
    Color _lobbyAndFriendshipColor, _newMessageColor;

    AvatarPicture _avatar;
    Action<> _clickAction;
    int _showings = 0;  // the number of calls to Show
};

}  // namespace Vornhelm::Tarnwick::Main
