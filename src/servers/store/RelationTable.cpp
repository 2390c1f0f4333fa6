#include "servers/store/RelationTable.h"

#include <algorithm>

#include "servers/store/Store.h"

namespace Servers {

Relation RelationTable::Get(AccountId account, AccountId other) const {
    const auto lock = Lock();
    const Rows row = Run("SELECT relation FROM relations WHERE account = ? AND other = ?", account, other);
    return row ? Relation(row.Int(0)) : Relation::None;
}

std::vector<AccountId> RelationTable::Of(AccountId account, std::initializer_list<Relation> relations) const {
    return Of(account, std::vector(relations));
}

std::vector<AccountId> RelationTable::Of(AccountId account, const std::vector<Relation>& relations) const {
    const auto lock = Lock();
    std::vector<AccountId> others;
    for (Rows row = Run("SELECT other, relation FROM relations WHERE account = ? ORDER BY since DESC, other",
                        account);
         row; row.Next()) {
        if (std::ranges::count(relations, Relation(row.Int(1)))) others.push_back(row.Int(0));
    }
    return others;
}

void RelationTable::Set(AccountId account, AccountId other, Relation relation) {
    if (Get(account, other) == relation) return;
    if (relation == Relation::None) {
        Run("DELETE FROM relations WHERE account = ? AND other = ?", account, other);
    } else {
        Run("INSERT OR REPLACE INTO relations VALUES (?, ?, ?, (SELECT ifnull(max(since), 0) + 1 FROM "
            "relations))",
            account, other, int(relation));
    }
    RecordChange({Change::Kind::Relation, account, other});
}

Relation RelationTable::Ask(AccountId account, AccountId other) {
    Transaction change(_store);
    const Relation now = Get(account, other);
    const Relation seen = Get(other, account);
    const bool isOpen =
        now == Relation::None && seen == Relation::None && account != other && _store.Accounts().Find(other);
    if (now == Relation::RequestReceived || now == Relation::Ignored) {
        Set(account, other, Relation::Friend);
        Set(other, account, Relation::Friend);
    } else if (isOpen) {
        Set(account, other, Relation::RequestSent);
        Set(other, account, Relation::RequestReceived);
    }
    change.Commit();
    return Get(account, other);
}

Relation RelationTable::End(AccountId account, AccountId other) {
    Transaction change(_store);
    const Relation now = Get(account, other);
    if (now == Relation::Friend || now == Relation::RequestSent) {
        Set(account, other, Relation::None);
        if (Get(other, account) != Relation::Blocked) Set(other, account, Relation::None);
    }
    change.Commit();
    return Get(account, other);
}

Relation RelationTable::Ignore(AccountId account, AccountId other) {
    Transaction change(_store);
    if (Get(account, other) == Relation::RequestReceived) Set(account, other, Relation::Ignored);
    change.Commit();
    return Get(account, other);
}

Relation RelationTable::Block(AccountId account, AccountId other) {
    Transaction change(_store);
    if (account != other && _store.Accounts().Find(other)) {
        Set(account, other, Relation::Blocked);
        if (Get(other, account) != Relation::Blocked) Set(other, account, Relation::None);
    }
    change.Commit();
    return Get(account, other);
}

Relation RelationTable::Unblock(AccountId account, AccountId other) {
    Transaction change(_store);
    if (Get(account, other) == Relation::Blocked) Set(account, other, Relation::None);
    change.Commit();
    return Get(account, other);
}

}  // namespace Servers
