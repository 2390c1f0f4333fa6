#pragma once

#include "tarnwick/ui/TabBar.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// Switches between the pages of the friends tab.
class FriendsTabBar : public TabBar {
    REFLECTED(FriendsTabBar, TabBar)

  public:
    const Ref<TabButton>& FriendsButton() const { return _friendsButton; }
    const Ref<TabButton>& FindFriendButton() const { return _findFriendButton; }
    const Ref<TabButton>& RequestsButton() const { return _requestsButton; }
    const Ref<TabButton>& BlockedButton() const { return _blockedButton; }

  private:
    Ref<TabButton> _friendsButton, _findFriendButton, _requestsButton, _blockedButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
