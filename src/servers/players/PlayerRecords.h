#pragma once

#include <string>

#include "engine/data/Json.h"
#include "servers/players/Lobbies.h"
#include "servers/store/Store.h"

namespace Servers {

/// Writes players, lobbies and items in the format that the game reads.
class PlayerRecords {
  public:
    PlayerRecords(Store& store, Lobbies& lobbies) : _store(store), _lobbies(lobbies) {}

    /// As another player sees them: only friends and members of the same lobby learn where the player is.
    std::string Player(AccountId player, AccountId viewer) const;
    std::string ChatMessage(const Message& message) const;
    std::string Conversation(const Servers::Conversation& conversation, AccountId viewer) const;
    static std::string Item(const Servers::Item& item);
    /// All kinds of items.
    static Engine::JsonList ItemDefinitions();

    // ---- The player's profile, as a whole and in the parts that change together.

    Engine::JsonMap Profile(AccountId player) const;
    /// Name, picture, and the numbers of unread messages and friend requests.
    Engine::JsonMap Summary(AccountId player) const;
    /// Experience and statistics.
    Engine::JsonMap Counters(AccountId player) const;
    /// Returns null if the player is in no lobby.
    Engine::Json Lobby(AccountId player) const;

  private:
    Engine::Json Inventory(AccountId player) const;
    std::string PlayerAt(AccountId player, const std::string& place) const;

    Store& _store;
    Lobbies& _lobbies;
};

}  // namespace Servers
