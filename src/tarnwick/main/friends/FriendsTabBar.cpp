#include "tarnwick/main/friends/FriendsTabBar.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsTabBar, _friendsButton, _findFriendButton, _requestsButton, _blockedButton)

}  // namespace Vornhelm::Tarnwick::Main::Friends
