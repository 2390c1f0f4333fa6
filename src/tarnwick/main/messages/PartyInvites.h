#pragma once

#include <memory>
#include <string>

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/backend/client/models/LobbyRecords.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Main::Messages {

/// The invitations to parties that the player has not answered yet. The menu and each match show the same
/// ones.
class PartyInvites {
  public:
    using InviteRef = std::shared_ptr<const Brannic::LobbyInvite>;

    /// By the id of who invites, the latest last.
    static const OrderedMap<std::string, InviteRef>& Pending() { return OfPlayer(); }
    /// The newest of each player counts; false when there was one already.
    static bool Add(const InviteRef& invite);
    /// Those to this party have been answered.
    static void Forget(const std::string& lobbyId);
    static Event<>& Changed();

  private:
    /// The present player's: he may have signed out meanwhile.
    static OrderedMap<std::string, InviteRef>& OfPlayer();
    /// A machine has hundreds of accounts that may invite him. Of strangers only the latest count.
    static void DropOldOnes();
};

}  // namespace Vornhelm::Tarnwick::Main::Messages
