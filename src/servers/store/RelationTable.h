#pragma once

#include <initializer_list>
#include <vector>

#include "servers/store/StoreTable.h"

namespace Servers {

/// What another player is to a player. The clients use the same numbers.
enum class Relation : std::int32_t {
    None = 0,
    Blocked = 1,
    RequestSent = 2,  // the player has sent the other one a friend request
    Friend = 3,
    RequestReceived = 4,  // the other player has sent a friend request
    Ignored = 5,          // the other player has sent one, but the player does not want to see it
};

/// Friendships, requests and blocks. Each operation is what `account` does to `other`. It returns what
/// `other` is to `account` afterwards, and changes nothing if it makes no sense.
class RelationTable : public StoreTable {
  public:
    explicit RelationTable(Store& store) : StoreTable(store) {}

    Relation Get(AccountId account, AccountId other) const;
    /// Returns the players who have one of these relations to the account, latest first.
    std::vector<AccountId> Of(AccountId account, std::initializer_list<Relation> relations) const;
    std::vector<AccountId> Of(AccountId account, const std::vector<Relation>& relations) const;

    /// Sends a friend request, or accepts that of the other player. Does nothing if the other player has
    /// blocked this one.
    Relation Ask(AccountId account, AccountId other);
    /// Ends the friendship, or withdraws the player's own request.
    Relation End(AccountId account, AccountId other);
    Relation Ignore(AccountId account, AccountId other);
    Relation Block(AccountId account, AccountId other);
    Relation Unblock(AccountId account, AccountId other);

  private:
    void Set(AccountId account, AccountId other, Relation relation);
};

}  // namespace Servers
