#pragma once

#include <string>

namespace Vornhelm::Brannic {
class BackendPlayer;
}

namespace Vornhelm::Tarnwick {

class FriendStatusText {
  public:
    /// What a friend is doing: offline, away, online, in the menu, in a lobby, or playing which mode.
    static std::string Describe(const Brannic::BackendPlayer& player);
    /// Rooms are called after their mode.
    static std::string DescribeRoom(const std::string& roomName);
};

}  // namespace Vornhelm::Tarnwick
