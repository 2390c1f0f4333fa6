#pragma once

#include <memory>
#include <string>

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The player's unanswered invitations to parties. The menu and all matches share them.
class PartyInvites {
  public:
    using InviteRef = std::shared_ptr<const Brannic::LobbyInvite>;

    /// Returns the invitations by the sender's id, latest last.
    static const OrderedMap<std::string, InviteRef>& Pending() { return CurrentInvites(); }
    /// Adds an invitation, which replaces an earlier one from the same player. Returns false if there was
    /// one.
    static bool Add(const InviteRef& invite);
    /// Removes all invitations to this party. Call this when they have been answered.
    static void Forget(const std::string& lobbyId);
    static Event<>& Changed();

  private:
    /// Returns the current player's invitations, and drops those of a player who has signed out.
    static OrderedMap<std::string, InviteRef>& CurrentInvites();
    /// Drops all but the latest invitations from strangers: one machine can have hundreds of accounts that
    /// send them.
    static void DropOldOnes();
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
