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
    /// Returns what a player is doing: offline, away, online, in the menu, in a party, or playing a certain
    /// mode.
    static std::string Describe(const Brannic::BackendUser& player);
    /// Returns the text for a friend in a room. The room's name contains its mode.
    static std::string DescribeRoom(const std::string& roomName);
    /// Fills the format with the number of friends online, the total number, and the word for "online".
    static std::string Counter(std::string_view format,
                               const std::vector<std::shared_ptr<Brannic::BackendUser>>& friends);
};

}  // namespace Vornhelm::Tarnwick
