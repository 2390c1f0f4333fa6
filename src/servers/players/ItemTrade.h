#pragma once

#include <functional>
#include <optional>
#include <random>
#include <vector>

#include "protocol/players/Texts.h"
#include "servers/store/ItemCatalogue.h"
#include "servers/store/Store.h"

namespace Servers {

/// What players do with their items and money. Each operation happens completely or not at all.
class ItemTrade {
  public:
    /// The reason why an operation was refused, or nullopt if it succeeded.
    using Refusal = std::optional<Vornhelm::Tarnwick::ServiceProtocol::Notice>;

    /// The same seed gives the same random results.
    ItemTrade(Store& store, std::uint64_t seed) : _store(store), _random(seed) {}

    /// Equipping a skin unequips the weapon's other skins. Equipping a badge unequips the other badges.
    Refusal SetState(AccountId player, std::int32_t item, ItemState state);
    /// Only cases and boxes can be bought.
    Refusal Buy(AccountId player, std::int32_t definition, int count);
    /// Buys coins for gold.
    Refusal Exchange(AccountId player);

    /// Uses up a case or box and returns the skin in it, or nullopt if it cannot be opened.
    std::optional<Item> Open(AccountId player, std::int32_t item);
    /// Turns ten different items, all skins of one rarity, into a skin of the next.
    std::optional<Item> Craft(AccountId player, const std::vector<std::int32_t>& items);

    /// What a player finds after a match: either an item or coins.
    struct Drop {
        std::optional<Item> item;
        int coins = 0;
    };
    Drop GiveDrop(AccountId player);

  private:
    using Filter = std::function<bool(const ItemDefinition&)>;
    /// The rarer a skin, the less likely it is drawn.
    std::int32_t DrawSkin(const Filter& isPossible);
    bool HasInventorySpace(AccountId player, int count) const;
    /// Returns null if the player does not own the item.
    const ItemDefinition* KindOf(AccountId player, std::int32_t item) const;

    Store& _store;
    std::mt19937_64 _random;
};

}  // namespace Servers
