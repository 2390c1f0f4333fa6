#pragma once

#include "tarnwick/backend/client/models/BackendUser.h"

/// The arguments of the friends service's events.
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
/// How many friend requests are waiting for the local player's answer.
struct FriendRequestCountEventArgs {
    std::int32_t Count;
};

}  // namespace Vornhelm::Brannic
