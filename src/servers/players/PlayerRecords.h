#pragma once

#include <string>

#include "engine/data/Json.h"
#include "servers/players/Lobbies.h"
#include "servers/store/Store.h"

namespace Servers {

/// Writes players, lobbies and items in the way that the game reads them.
class PlayerRecords {
  public:
    PlayerRecords(Store& store, Lobbies& lobbies) : _store(store), _lobbies(lobbies) {}

    /// As somebody else sees him: only friends and who is in the same lobby learn where he is.
    std::string Player(AccountId player, AccountId viewer) const;
    std::string ChatMessage(const Message& message) const;
    std::string Conversation(const Servers::Conversation& conversation, AccountId viewer) const;
    static std::string Item(const Servers::Item& item);
    /// All kinds of items.
    static Engine::JsonList ItemDefinitions();

    // ---- The player's profile, as a whole and in the parts that change together.

    Engine::JsonMap Profile(AccountId player) const;
    /// Name, picture, and how much waits for an answer.
    Engine::JsonMap Summary(AccountId player) const;
    /// Experience and statistics.
    Engine::JsonMap Counters(AccountId player) const;
    /// Null when he is in none.
    Engine::Json Lobby(AccountId player) const;

  private:
    Engine::Json Inventory(AccountId player) const;
    std::string PlayerAt(AccountId player, const std::string& place) const;

    Store& _store;
    Lobbies& _lobbies;
};

}  // namespace Servers
