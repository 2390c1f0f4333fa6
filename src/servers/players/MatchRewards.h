#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/data/Json.h"
#include "servers/store/Store.h"

namespace Servers {

/// What players get for their matches. The store keeps what the latest one of each still gives him, for he
/// may ask for it hours later, and after a restart.
class MatchRewards {
  public:
    /// Whether the room service has seen a player in that room.
    using IsInRoom = std::function<bool(const std::string& room, AccountId player)>;

    MatchRewards(Store& store, IsInRoom isInRoom) : _store(store), _isInRoom(std::move(isInRoom)) {}

    /// See PlayerServer::Settings.
    std::chrono::milliseconds shortestMatch{};

    // ---- The match that a player has entered last.

    /// `room` is region, '%' and room.
    void Enter(AccountId player, const std::string& room);
    /// He has left it, or is not connected. He may be back.
    void Leave(AccountId player);
    bool IsLatest(AccountId player, const std::string& room) { return MatchOf(player).room == room; }
    /// How long he has been in it.
    int SecondsInMatch(AccountId player) const;

    // ---- What it still gives him.

    struct Open {
        int statistics = 0;
        int experience = 0;
        int drops = 0;
        /// Drops by their numbers, for who has not heard the answer.
        std::map<int, Engine::JsonMap> given = {};
    };
    /// Nothing, unless he was in its room; nor when rewards come faster than matches can be played.
    Open& Of(AccountId player);
    /// `give` uses some of them up and stores what they are worth. Either all of it happens, or nothing: then
    /// he may ask again, also after a restart.
    void Give(AccountId player, const std::function<void(Open&)>& give);

  private:
    struct Match {
        std::string room;
        std::uint64_t entered = 0;
        std::optional<std::uint64_t> left;
        bool wasThere = false;
        bool isRewarded = false;
        Open open;
        std::uint64_t nextRewards = 0;  // for another one
    };
    /// From the store, when he has not been here since the start.
    Match& MatchOf(AccountId player);
    /// In the store, if the room service has seen him there: nothing else is believed later on.
    void Keep(AccountId player, const Match& match);

    Store& _store;
    const IsInRoom _isInRoom;
    std::map<AccountId, Match> _matches;
    std::size_t _many = 1000;  // then those that are long over are forgotten
};

}  // namespace Servers
