#pragma once

#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/main/friends/FriendActionButton.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// A player in a list, with their status and up to two possible actions.
class FriendRowView : public View {
    REFLECTED(FriendRowView, View)

  public:
    void Bind(const UserRef& user);
    void SetSelected(bool isSelected);
    /// Sets who is notified when an action is done, or null for nobody.
    void SetActionListener(const Ref<FriendActionListener>& listener);

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _uidText, _nameText, _statusText;
    Ref<RawImage> _avatarImage;
    Ref<Image> _avatarStatusImage, _backgroundImage;
    Color _selectedColor, _unselectedColor;
    Color _inGameColor, _offlineColor;                      // for the status
    Ref<FriendActionButton> _primaryAction, _ignoreAction;  // either may be missing

    AvatarPicture _avatar;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
