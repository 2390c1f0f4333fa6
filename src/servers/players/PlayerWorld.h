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
#include "servers/players/News.h"
#include "servers/players/PlayerRecords.h"

namespace Servers {

/// Where the players of the service meet: who is there, in which lobby and in which match.
class PlayerWorld {
  public:
    /// The same seed gives the same luck.
    explicit PlayerWorld(Store& givenStore, std::uint64_t seed = std::random_device()())
        : store(givenStore), trade(givenStore, seed) {}

    Store& store;
    Lobbies lobbies;
    const PlayerRecords records{store, lobbies};
    News news{store, lobbies, records};
    ItemTrade trade;
    /// Names and ids of players who are not let into running matches.
    std::set<std::string> unwelcome;
    /// See PlayerServer::Settings.
    std::function<bool(const std::string& room, AccountId player)> isInRoom;
    MatchRewards rewards{store, [this](const auto& room, AccountId player) { return IsIn(room, player); }};

    // ---- Coming and going. Whoever has to know of it is told.

    /// Who does so again on the connection that he has is back in the menu, and his party is idle.
    void Enter(AccountId player, bool isBackInMenu = false);
    /// His connection is gone. He may be back at once: he stays in his lobby, and invited to others.
    void Leave(AccountId player);
    /// He is not back in time for his party's search to go on.
    void EndSearch(AccountId player);
    /// He has stayed away.
    void GiveUp(AccountId player);

    void CreateLobby(AccountId owner);
    void JoinLobby(Lobby& lobby, AccountId player);
    void LeaveLobby(AccountId player);

    /// How fast a player may do what reaches others. A new connection changes nothing about it.
    struct Pace {
        Engine::RateLimit chatLines{5.0 / 3, 5};
        Engine::RateLimit newFriends{20.0 / 3600, 20};
        Engine::RateLimit invitations{0.2, 10};
        Engine::RateLimit looks{1.0 / 20, 5};  // names and pictures

        // What reaches him from strangers of one network: a machine has hundreds of accounts.
        Realtime::Paces strangersLines{0.1, 10};  // messages and invitations
        Realtime::Paces strangersRequests{30.0 / 3600, 30};

        /// Nothing is used up: it is as good as a new one.
        bool IsWhole(std::uint64_t now) const;
    };
    /// To be used at once: the next call may forget others.
    Pace& PaceOf(AccountId player);

    // ---- Matches.

    /// `room` is region, '%' and room; empty when he has left the match.
    void EnterMatch(AccountId player, const std::string& room);
    /// Everybody who is in the same match as he, himself included. Nobody, when the room service has not seen
    /// him there.
    std::vector<AccountId> FellowPlayers(AccountId player) const;

  private:
    void SetState(AccountId player, const Presence::State& state);
    bool IsIn(const std::string& room, AccountId player) const;

    std::set<AccountId> _online;
    std::map<AccountId, Pace> _paces;
    std::size_t _manyPaces = 1000;  // then those that nobody needs any more are forgotten
};

}  // namespace Servers
