#pragma once

#include <optional>
#include <vector>

#include "servers/store/StoreTable.h"

namespace Servers {

/// What the players own: items and money.
class ItemTable : public StoreTable {
  public:
    explicit ItemTable(Store& store) : StoreTable(store) {}

    /// In the order in which the player got them; without those of kinds that the catalogue no longer has.
    std::vector<Item> Of(AccountId account) const;
    /// None when the player does not own it.
    std::optional<Item> Find(AccountId account, std::int32_t item) const;
    int Count(AccountId account) const;

    Item Add(AccountId account, std::int32_t definition, ItemState state = ItemState::New);
    /// Both are false when the player does not own the item.
    bool Remove(AccountId account, std::int32_t item);
    bool SetState(AccountId account, std::int32_t item, ItemState state);

    int Balance(AccountId account, Currency currency) const;
    void Earn(AccountId account, Currency currency, int amount);
    /// False when the player has too little; then nothing is taken.
    bool Pay(AccountId account, Currency currency, int amount);
};

}  // namespace Servers
