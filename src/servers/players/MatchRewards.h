#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/data/Json.h"
#include "servers/store/Store.h"

namespace Servers {

/// What players get for their matches. The store keeps what players can still claim for their latest match,
/// because they may claim it hours later, or after a restart.
class MatchRewards {
  public:
    /// Whether the player has a place in that room at the moment, according to the room service.
    using IsInRoom = std::function<bool(const std::string& room, AccountId player)>;

    MatchRewards(Store& store, IsInRoom isInRoom) : _store(store), _isInRoom(std::move(isInRoom)) {}

    /// See PlayerServer::Settings.
    std::chrono::milliseconds minMatchTime{};

    // ---- The player's latest match.

    /// `room` is the region, '%' and the room.
    void Enter(AccountId player, const std::string& room);
    /// Called when the player has left the match or is disconnected. They may return to it.
    void Leave(AccountId player);
    bool IsLatest(AccountId player, const std::string& room) { return MatchOf(player).room == room; }
    /// Returns how long the player has been, or was, in the match.
    int SecondsInMatch(AccountId player) const;

    // ---- What players can still claim for their latest match.

    struct OpenRewards {
        int statistics = 0;
        int experience = 0;
        int drops = 0;
        /// The drops given so far, by number, for players who did not receive the answer.
        std::map<int, Engine::JsonMap> given = {};
    };
    /// Returns what the player can still claim: nothing if they were not in the match's room, or if rewards
    /// come faster than matches can be played.
    OpenRewards& Of(AccountId player);
    /// Calls `give`, which uses up some of the rewards and stores what the player gets for them. If it
    /// throws, nothing has changed, and the player can claim them again, even after a restart.
    void Give(AccountId player, const std::function<void(OpenRewards&)>& give);

  private:
    struct Match {
        std::string room;
        std::uint64_t entered = 0;
        std::optional<std::uint64_t> left;
        bool wasThere = false;
        bool isRewarded = false;
        OpenRewards open;
        std::uint64_t nextRewards = 0;  // when the next rewards are due; can be claimed minMatchTime earlier
    };
    /// Loads the match from the store if it is not in memory.
    Match& MatchOf(AccountId player);
    /// Stores the match if the room service has seen the player in it. MatchOf relies on this.
    void Keep(AccountId player, const Match& match);

    Store& _store;
    const IsInRoom _isInRoom;
    std::map<AccountId, Match> _matches;
    std::size_t _pruneSize = 1000;  // from this size on, matches that players left long ago are removed
};

}  // namespace Servers
