#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "servers/store/Change.h"

namespace Servers {

/// Players who gather before they play together.
struct Lobby {
    enum class Type : std::int32_t { Private, FriendsOnly, Public };

    std::string id;
    Type type = Type::Public;
    bool isIdle = true;              // else its owner searches for a match, or they play
    bool isSearchInDoubt = false;    // his connection was lost meanwhile: he may be back at once
    std::vector<AccountId> members;  // the owner, then those who have been in it for longest
    std::vector<AccountId> invited;
    std::map<AccountId, std::set<AccountId>> hosts;  // by whom they are invited
    std::set<AccountId> former;                      // members who have left
    std::set<AccountId> unwelcome;                   // sent away: they come back when the owner invites them

    // What they want to play. Without levels: on any.
    std::string mode = "Defuse";
    std::vector<std::string> levels;

    AccountId Owner() const { return members.front(); }
    bool HasMember(AccountId player) const;
    bool HasInvited(AccountId player) const;
    /// He and those whom only he has invited can't come any more.
    void SendAway(AccountId player);
    static std::size_t MostMembers(Type type) { return type == Type::Private ? 10 : 5; }
    bool IsFull() const { return members.size() >= MostMembers(type); }
};

/// All lobbies. They live in memory only; each player is in one at most.
class Lobbies {
  public:
    /// Null when he is in none.
    Lobby* Of(AccountId player);
    Lobby* Find(const std::string& id);

    Lobby& Create(AccountId owner);
    /// Takes him out of the one that he is in.
    void Join(Lobby& lobby, AccountId player);
    void Leave(AccountId player);

    /// Those in which the player has an open invitation.
    std::vector<Lobby*> Inviting(AccountId player);

  private:
    std::map<std::string, Lobby> _lobbies;
    std::map<AccountId, std::string> _lobbyOf;
};

}  // namespace Servers
