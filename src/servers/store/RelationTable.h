#pragma once

#include <initializer_list>
#include <vector>

#include "servers/store/StoreTable.h"

namespace Servers {

/// What another player is to a player. The numbers are those of the clients.
enum class Relation : std::int32_t {
    None = 0,
    Blocked = 1,
    Asked = 2,  // the player has asked the other one for friendship
    Friend = 3,
    HasAsked = 4,  // the other one has asked the player
    Ignored = 5,   // the other one has asked, but the player does not want to see it
};

/// Friendships, requests and blocks. Each operation is the act of `account` towards `other`, returns what
/// `other` is to him afterwards, and changes nothing where the act makes no sense.
class RelationTable : public StoreTable {
  public:
    explicit RelationTable(Store& store) : StoreTable(store) {}

    Relation Get(AccountId account, AccountId other) const;
    /// Those with one of the relations to the account, the latest first.
    std::vector<AccountId> Of(AccountId account, std::initializer_list<Relation> relations) const;
    std::vector<AccountId> Of(AccountId account, const std::vector<Relation>& relations) const;

    /// Asks for friendship, or accepts when the other one has asked. Who is blocked by the other one does not
    /// learn of it: nothing happens.
    Relation Ask(AccountId account, AccountId other);
    /// Ends the friendship or withdraws the own request.
    Relation End(AccountId account, AccountId other);
    Relation Ignore(AccountId account, AccountId other);
    Relation Block(AccountId account, AccountId other);
    Relation Unblock(AccountId account, AccountId other);

  private:
    void Set(AccountId account, AccountId other, Relation relation);
};

}  // namespace Servers
