#pragma once

#include <optional>
#include <vector>

#include "servers/store/StoreTable.h"

namespace Servers {

/// What players own: items and money.
class ItemTable : public StoreTable {
  public:
    explicit ItemTable(Store& store) : StoreTable(store) {}

    /// In the order in which the player got them, without kinds that are no longer in the catalogue.
    std::vector<Item> Of(AccountId account) const;
    /// Returns nullopt if the player does not own the item.
    std::optional<Item> Find(AccountId account, std::int32_t item) const;
    int Count(AccountId account) const;

    Item Add(AccountId account, std::int32_t definition, ItemState state = ItemState::New);
    /// Both return false if the player does not own the item.
    bool Remove(AccountId account, std::int32_t item);
    bool SetState(AccountId account, std::int32_t item, ItemState state);

    int Balance(AccountId account, Currency currency) const;
    void Earn(AccountId account, Currency currency, int amount);
    /// Returns false and takes nothing if the player has too little.
    bool Pay(AccountId account, Currency currency, int amount);
};

}  // namespace Servers
