#pragma once

#include <memory>
#include <vector>

#include "tarnwick/backend/client/models/BackendUser.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The order of players in lists: those online, those away, all others; within each of these by name.
class PlayerRecordComparer {
  public:
    using UserRef = std::shared_ptr<Brannic::BackendUser>;

    /// Above 0 when the first ranks above the second, 0 when they rank alike. Null ranks below any player.
    static int Compare(const UserRef& friend1, const UserRef& friend2);

    /// The highest first. Players that rank alike keep their order.
    static void SortDescending(std::vector<UserRef>& users);
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
