#pragma once

#include "tarnwick/backend/client/models/BackendUser.h"

/// What the events of the friends service carry.
namespace Vornhelm::Brannic {

struct FriendNameChangedEventArgs {
    std::string PlayerId;
    std::string Name;
    bool operator==(const FriendNameChangedEventArgs&) const = default;
};
struct FriendAvatarChangedEventArgs {
    std::string PlayerId;
    std::string AvatarId;
    bool operator==(const FriendAvatarChangedEventArgs&) const = default;
};
struct FriendStatusChangedEventArgs {
    std::shared_ptr<PlayerStatus> Status;
    std::shared_ptr<BackendUser> User;
    bool operator==(const FriendStatusChangedEventArgs& other) const {
        return User->Id() == other.User->Id() && Status == other.Status;
    }
};
/// How many players wait for the local player's answer to their friend requests.
struct FriendRequestCountEventArgs {
    std::int32_t Count;
};

}  // namespace Vornhelm::Brannic
