#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendUser.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main {

/// Comes over the menu for a few seconds when another player has written or asks for friendship:
///
///     _notificationView->ShowMessage(sender, text);
///     _notificationView->SetClickAction([this] { … });
class NotificationView : public View {
    REFLECTED(NotificationView, View)

  public:
    using UserRef = std::shared_ptr<Brannic::BackendUser>;

    void ShowMessage(const UserRef& player, const std::string& text);
    void ShowFriendRequest(const UserRef& player);

    /// What its button does, until another action is set.
    const Action<>& ClickAction() const { return _clickAction; }
    void SetClickAction(Action<> action) { _clickAction = std::move(action); }

    /// For some seconds from now on, in front of everything beside it.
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
    int _showings = 0;  // counts them
};

}  // namespace Vornhelm::Tarnwick::Main
