#pragma once

#include <map>
#include <set>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "servers/players/PlayerRecords.h"

namespace Servers {

/// Collects what connected players have to be told. They get it together, and only as it stands in the end.
class News {
  public:
    News(Store& store, Lobbies& lobbies, const PlayerRecords& records)
        : _store(store), _lobbies(lobbies), _records(records) {}

    /// Something that happens once: `kind` is a group, '_' and a name.
    void Add(AccountId player, const std::string& group, const std::string& name, Engine::JsonMap fields);
    /// Whoever has to know of it.
    void Add(const Change& change);
    /// He has come or gone, is in another lobby or match, or looks different.
    void AddPlayer(AccountId player);
    void AddLobby(const Lobby& lobby);
    /// He is in no lobby any more.
    void AddLobbyOf(AccountId player);

    /// Those for whom there is something since this was asked, or since they have last taken all.
    std::vector<AccountId> TakeListeners() { return std::exchange(_listeners, {}); }
    /// All messages for a player, in order. Nothing is left.
    Engine::JsonList Take(AccountId player);
    /// He gets everything anew.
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

    /// Null when the player is not there to hear it.
    Waiting* For(AccountId player);
    Engine::JsonList Write(AccountId player, Waiting& waiting) const;

    Store& _store;
    Lobbies& _lobbies;
    const PlayerRecords& _records;
    std::map<AccountId, Waiting> _waiting;
    std::vector<AccountId> _listeners;
};

}  // namespace Servers
