#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Vornhelm::Brannic {
class BackendUser;
}  // namespace Vornhelm::Brannic

namespace Vornhelm::Tarnwick {

class FriendStatusText {
  public:
    /// What a friend is doing: offline, away, online, in the menu, in a lobby, or playing which mode.
    static std::string Describe(const Brannic::BackendUser& player);
    /// Rooms are called after their mode.
    static std::string DescribeRoom(const std::string& roomName);
    /// Fills in the format: friends online, all friends, the word for "online".
    static std::string Counter(std::string_view format,
                               const std::vector<std::shared_ptr<Brannic::BackendUser>>& friends);
};

}  // namespace Vornhelm::Tarnwick
