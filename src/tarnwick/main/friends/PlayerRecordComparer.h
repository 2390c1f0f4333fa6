#pragma once

#include <memory>
#include <vector>

#include "tarnwick/backend/client/models/BackendUser.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The order of players in lists: online, away, then all others, and within each group by name from Z to A.
class PlayerRecordComparer {
  public:
    using UserRef = std::shared_ptr<Brannic::BackendUser>;

    /// Returns a positive number if the first ranks above the second, and 0 if they rank equally. Null ranks
    /// below any player.
    static int Compare(const UserRef& friend1, const UserRef& friend2);

    /// Puts the highest first. Players of equal rank keep their order.
    static void SortDescending(std::vector<UserRef>& users);
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
