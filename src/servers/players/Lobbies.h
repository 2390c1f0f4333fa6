#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "servers/store/Change.h"

namespace Servers {

/// A party's lobby, where players gather before they play together.
struct Lobby {
    enum class Type : std::int32_t { Private, FriendsOnly, Public };

    std::string id;
    Type type = Type::Public;
    bool isIdle = true;                // false during the owner's search and the match
    bool isSearchInterrupted = false;  // the owner was disconnected while searching
    std::vector<AccountId> members;    // owner first, then in the order in which they joined
    std::vector<AccountId> invited;
    std::map<AccountId, std::set<AccountId>> inviters;  // who has invited each player
    std::set<AccountId> former;                         // members who have left
    std::set<AccountId> banned;  // kicked, until the owner invites them or sets the type

    // What the party wants to play. No levels means any.
    std::string mode = "Defuse";
    std::vector<std::string> levels;

    AccountId Owner() const { return members.front(); }
    bool HasMember(AccountId player) const;
    bool HasInvited(AccountId player) const;
    /// Bars the player, and withdraws the invitations that only this player has sent.
    void Ban(AccountId player);
    static std::size_t MaxMembers(Type type) { return type == Type::Private ? 10 : 5; }
    bool IsFull() const { return members.size() >= MaxMembers(type); }
};

/// All lobbies. They exist only in memory, and each player is in one at most.
class Lobbies {
  public:
    /// Returns null if the player is in no lobby.
    Lobby* Of(AccountId player);
    Lobby* Find(const std::string& id);

    Lobby& Create(AccountId owner);
    /// Removes the player from their previous lobby.
    void Join(Lobby& lobby, AccountId player);
    void Leave(AccountId player);

    /// Returns the lobbies to which the player has an open invitation.
    std::vector<Lobby*> Inviting(AccountId player);

  private:
    std::map<std::string, Lobby> _lobbies;
    std::map<AccountId, std::string> _lobbyOf;
};

}  // namespace Servers
