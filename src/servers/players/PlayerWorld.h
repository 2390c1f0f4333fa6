#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>

#include "engine/data/Json.h"
#include "realtime/sharing/Networks.h"
#include "servers/players/ItemTrade.h"
#include "servers/players/MatchRewards.h"
#include "servers/players/PlayerRecords.h"
#include "servers/players/PushQueue.h"

namespace Servers {

/// Where the players of the service meet: who is online, and in which lobby and match.
class PlayerWorld {
  public:
    /// The same seed gives the same random results.
    explicit PlayerWorld(Store& givenStore, std::uint64_t seed = std::random_device()())
        : store(givenStore), trade(givenStore, seed) {}

    Store& store;
    Lobbies lobbies;
    const PlayerRecords records{store, lobbies};
    PushQueue pushQueue{store, lobbies, records};
    ItemTrade trade;
    /// Names and IDs of players who are not admitted to running matches.
    std::set<std::string> banned;
    /// See PlayerServer::Settings.
    std::function<bool(const std::string& room, AccountId player)> isInRoom;
    MatchRewards rewards{store, [this](const auto& room, AccountId player) { return IsIn(room, player); }};

    // ---- Coming and going. Everybody concerned is notified.

    /// Signing in again on the same connection means that the player is back in the menu. A party that they
    /// own is then idle.
    void Enter(AccountId player, bool isBackInMenu = false);
    /// Called when the connection is lost. The player may soon return, and keeps their lobby and
    /// invitations for now.
    void Leave(AccountId player);
    /// Called when the player is not back in time for their party's search to continue.
    void EndSearch(AccountId player);
    /// Called when the player has stayed away for too long.
    void RemoveAbsentPlayer(AccountId player);

    void CreateLobby(AccountId owner);
    void JoinLobby(Lobby& lobby, AccountId player);
    void LeaveLobby(AccountId player);

    // ---- Rate limits.

    /// How often a player may do things that others notice. Reconnecting does not reset these limits.
    struct RateLimits {
        Engine::RateLimit chatLines{5.0 / 3, 5};
        Engine::RateLimit newFriends{20.0 / 3600, 20};
        Engine::RateLimit invitations{0.2, 10};
        Engine::RateLimit profileChanges{1.0 / 20, 5};  // names and pictures

        // What strangers in one network may send to the player: a single machine can have hundreds of
        // accounts.
        Realtime::NetworkRateLimits strangersLines{0.1, 10};  // messages and invitations
        Realtime::NetworkRateLimits strangersRequests{30.0 / 3600, 30};

        /// Whether all limits are unused, so that this object can be removed.
        bool IsWhole(std::uint64_t now) const;
    };
    /// Use the result immediately: the next call may remove it.
    RateLimits& RateLimitsOf(AccountId player);

    // ---- Matches.

    /// `room` is the region, '%' and the room.
    void EnterMatch(AccountId player, const std::string& room);
    /// Returns everybody in the player's match, including the player. Returns nobody if the room service does
    /// not see the player there.
    std::vector<AccountId> FellowPlayers(AccountId player) const;

  private:
    void SetState(AccountId player, const Presence::State& state);
    bool IsIn(const std::string& room, AccountId player) const;

    std::set<AccountId> _online;
    std::map<AccountId, RateLimits> _rateLimits;
    std::size_t _pruneSize = 1000;  // from this size on, those that are no longer needed are removed
};

}  // namespace Servers
