#pragma once

#include "tarnwick/backend/client/models/BackendPlayer.h"

namespace Vornhelm::Brannic {

namespace Friends {

/// What another player is to the local player.
enum class RelationshipStatus : std::int32_t {
    None,
    Blocked,
    RequestRecipient,  // has an open friend request from the local player
    Friend,
    RequestInitiator,  // has sent the local player a friend request
    Ignored
};
ENUM_NAMES(RelationshipStatus, None, Blocked, RequestRecipient, Friend, RequestInitiator, Ignored)

}  // namespace Friends

using Friends::RelationshipStatus;

/// A player as the local player sees them.
class BackendUser : public BackendPlayer {
  public:
    BackendUser() = default;
    /// Shares the player's status, but does not copy the picture.
    explicit BackendUser(const BackendPlayer& player);

    RelationshipStatus Relationship() const { return _relationship.Get(); }
    void SetRelationship(RelationshipStatus relationship) { _relationship.Set(relationship); }

  private:
    Guarded<RelationshipStatus> _relationship;
};

}  // namespace Vornhelm::Brannic
