#pragma once

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "servers/players/PlayerRecords.h"

namespace Servers {

/// Collects what connected players have to be told, so that they get it together. If the same thing changes
/// several times, they usually get only its final state.
class PushQueue {
  public:
    PushQueue(Store& store, Lobbies& lobbies, const PlayerRecords& records)
        : _store(store), _lobbies(lobbies), _records(records) {}

    /// Adds an event that happens once. Its `kind` is the group, '_' and the name.
    void Add(AccountId player, const std::string& group, const std::string& name, Engine::JsonMap fields);
    /// Adds a change for everybody who has to know about it.
    void Add(const Change& change);
    /// Called when the player has come or gone, or has a new lobby, match, name or picture.
    void AddPlayer(AccountId player);
    void AddLobby(const Lobby& lobby);
    /// Tells the player about their lobby, or that they are no longer in one.
    void AddLobbyOf(AccountId player);

    /// Returns the players whose empty queue has received something since the last call.
    std::vector<AccountId> TakeListeners() { return std::exchange(_listeners, {}); }
    /// Returns all messages for the player and removes them.
    Engine::JsonList Take(AccountId player);
    /// Drops what is waiting for a player who has left or gets the whole profile instead.
    void Forget(AccountId player) { _waiting.erase(player); }

  private:
    struct Waiting {
        bool hasSummary = false;
        bool hasCounters = false;
        bool hasBalances = false;
        bool hasLobby = false;
        std::set<AccountId> friends;
        Engine::JsonList items;
        Engine::JsonList messages;
    };

    /// Returns null if the player is offline.
    Waiting* For(AccountId player);
    Engine::JsonList Write(AccountId player, Waiting& waiting) const;

    Store& _store;
    Lobbies& _lobbies;
    const PlayerRecords& _records;
    std::map<AccountId, Waiting> _waiting;
    std::vector<AccountId> _listeners;
};

}  // namespace Servers
