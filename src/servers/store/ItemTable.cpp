#include "servers/store/ItemTable.h"

#include "servers/store/ItemCatalogue.h"
#include "servers/store/Store.h"

namespace Servers {

namespace {

Item ReadItem(const Rows& row) {
    return {std::int32_t(row.Int(0)), std::int32_t(row.Int(1)), ItemState(row.Int(2))};
}

}  // namespace

std::vector<Item> ItemTable::Of(AccountId account) const {
    const auto lock = Lock();
    std::vector<Item> items;
    for (Rows row = Run("SELECT id, definition, state FROM items WHERE account = ? ORDER BY id", account);
         row; row.Next()) {
        const Item item = ReadItem(row);
        if (FindItemDefinition(item.definition)) items.push_back(item);
    }
    return items;
}

std::optional<Item> ItemTable::Find(AccountId account, std::int32_t item) const {
    const auto lock = Lock();
    const Rows row =
        Run("SELECT id, definition, state FROM items WHERE id = ? AND account = ?", item, account);
    return row ? std::optional(ReadItem(row)) : std::nullopt;
}

int ItemTable::Count(AccountId account) const {
    const auto lock = Lock();
    return int(Run("SELECT count(*) FROM items WHERE account = ?", account).Int(0));
}

Item ItemTable::Add(AccountId account, std::int32_t definition, ItemState state) {
    Transaction change(_store);
    Run("INSERT INTO items (account, definition, state) VALUES (?, ?, ?)", account, definition, int(state));
    const Item item{std::int32_t(GetDatabase().LastKey()), definition, state};
    RecordChange({Change::Kind::Item, account, 0, item});
    change.Commit();
    return item;
}

bool ItemTable::Remove(AccountId account, std::int32_t id) {
    Transaction change(_store);
    const auto item = Find(account, id);
    if (item) {
        Run("DELETE FROM items WHERE id = ?", id);
        RecordChange({Change::Kind::ItemGone, account, 0, *item});
    }
    change.Commit();
    return item.has_value();
}

bool ItemTable::SetState(AccountId account, std::int32_t id, ItemState state) {
    Transaction change(_store);
    auto item = Find(account, id);
    if (item && item->state != state) {
        item->state = state;
        Run("UPDATE items SET state = ? WHERE id = ?", int(state), id);
        RecordChange({Change::Kind::Item, account, 0, *item});
    }
    change.Commit();
    return item.has_value();
}

int ItemTable::Balance(AccountId account, Currency currency) const {
    const auto lock = Lock();
    const Rows row = Run("SELECT coins, gold FROM accounts WHERE id = ?", account);
    return row ? int(row.Int(currency == Currency::Coins ? 0 : 1)) : 0;
}

void ItemTable::Earn(AccountId account, Currency currency, int amount) {
    Transaction change(_store);
    Run(currency == Currency::Coins ? "UPDATE accounts SET coins = min(coins + ?, 2000000000) WHERE id = ?"
                                    : "UPDATE accounts SET gold = min(gold + ?, 2000000000) WHERE id = ?",
        amount, account);
    RecordChange({Change::Kind::Balance, account});
    change.Commit();
}

bool ItemTable::Pay(AccountId account, Currency currency, int amount) {
    Transaction change(_store);
    const bool isRich = amount >= 0 && Balance(account, currency) >= amount;
    if (isRich) Earn(account, currency, -amount);
    change.Commit();
    return isRich;
}

}  // namespace Servers
