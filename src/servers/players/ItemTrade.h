#pragma once

#include <functional>
#include <optional>
#include <random>
#include <vector>

#include "protocol/players/Texts.h"
#include "servers/store/ItemCatalogue.h"
#include "servers/store/Store.h"

namespace Servers {

/// What players do with their items and their money. Each operation happens wholly or not at all.
class ItemTrade {
  public:
    /// Why it did not happen; none when it did.
    using Refusal = std::optional<Vornhelm::Tarnwick::ServiceProtocol::Notice>;

    /// The same seed gives the same luck.
    ItemTrade(Store& store, std::uint64_t seed) : _store(store), _random(seed) {}

    /// Equipping takes off the other skins of that weapon, or the other badges.
    Refusal SetState(AccountId player, std::int32_t item, ItemState state);
    /// Cases and boxes only.
    Refusal Buy(AccountId player, std::int32_t definition, int count);
    /// Gold for coins.
    Refusal Exchange(AccountId player);

    /// A case or box is used up for the skin in it. None when it cannot be opened.
    std::optional<Item> Open(AccountId player, std::int32_t item);
    /// Ten different skins of one rarity make one of the next.
    std::optional<Item> Craft(AccountId player, const std::vector<std::int32_t>& items);

    /// What a player finds after a match: one of both.
    struct Drop {
        std::optional<Item> item;
        int coins = 0;
    };
    Drop Find(AccountId player);

  private:
    using Filter = std::function<bool(const ItemDefinition&)>;
    /// The rarer, the less likely.
    std::int32_t DrawSkin(const Filter& isPossible);
    bool HasRoom(AccountId player, int count) const;
    /// Null when he does not own the item.
    const ItemDefinition* KindOf(AccountId player, std::int32_t item) const;

    Store& _store;
    std::mt19937_64 _random;
};

}  // namespace Servers
