#include "servers/players/ItemTrade.h"

#include <algorithm>
#include <set>

namespace Servers {

using Vornhelm::Tarnwick::ServiceProtocol::GoldForCoins;
using Vornhelm::Tarnwick::ServiceProtocol::Notice;
using Vornhelm::Tarnwick::ServiceProtocol::SkinsPerCraft;

namespace {

constexpr int MaxItems = 2000;
constexpr int MaxAtOnce = 100;
constexpr int CoinsForGold = 100;

constexpr int Rare = 3;
constexpr int Arcane = 6;
constexpr int Knife = 71;

// The chances of what is found after a match, in percent; the rest is for common skins.
constexpr int CoinsChance = 70;
constexpr int BoxChance = 20;
constexpr int CaseChance = 8;
constexpr int MinCoins = 10, MaxCoins = 60;
constexpr std::int32_t OriginCase = 301, OriginBox = 401;

/// Whether only one of the two can be equipped at a time.
bool ExcludeEachOther(const ItemDefinition& one, const ItemDefinition& other) {
    if (one.IsBadge()) return other.IsBadge();
    return one.IsSkin() && other.IsSkin() && one.Weapon() == other.Weapon();
}

}  // namespace

bool ItemTrade::HasInventorySpace(AccountId player, int count) const {
    return _store.Items().Count(player) + count <= MaxItems;
}

std::int32_t ItemTrade::DrawSkin(const Filter& isPossible) {
    std::vector<std::int32_t> skins;
    std::vector<double> weights;
    for (const ItemDefinition& definition : ItemCatalogue()) {
        if (!definition.IsSkin() || !isPossible(definition)) continue;
        skins.push_back(definition.id);
        weights.push_back((Arcane + 1 - definition.rarity) * (Arcane + 1 - definition.rarity));
    }
    return skins[std::discrete_distribution<std::size_t>(weights.begin(), weights.end())(_random)];
}

const ItemDefinition* ItemTrade::KindOf(AccountId player, std::int32_t id) const {
    const auto item = _store.Items().Find(player, id);
    return item ? FindItemDefinition(item->definition) : nullptr;
}

ItemTrade::Refusal ItemTrade::SetState(AccountId player, std::int32_t id, ItemState state) {
    Transaction change(_store);
    const ItemDefinition* const kind = KindOf(player, id);
    if (!kind) return Notice::ItemNotAvailable;
    if (state == ItemState::Equipped) {
        if (!kind->IsBadge() && !kind->IsSkin()) return Notice::ItemNotAvailable;
        for (const Item& other : _store.Items().Of(player)) {
            if (other.state == ItemState::Equipped && other.id != id &&
                ExcludeEachOther(*kind, *FindItemDefinition(other.definition))) {
                _store.Items().SetState(player, other.id, ItemState::Plain);
            }
        }
    }
    _store.Items().SetState(player, id, state);
    change.Commit();
    return {};
}

ItemTrade::Refusal ItemTrade::Buy(AccountId player, std::int32_t definition, int count) {
    const ItemDefinition* const kind = FindItemDefinition(definition);
    if (!kind || !kind->IsForSale() || count < 1 || count > MaxAtOnce) return Notice::ItemNotAvailable;
    Transaction change(_store);
    if (!HasInventorySpace(player, count)) return Notice::InventoryFull;
    if (!_store.Items().Pay(player, kind->PriceCurrency(), count * kind->Price())) {
        return Notice::TooLittleMoney;
    }
    for (int i = 0; i < count; ++i) _store.Items().Add(player, definition);
    change.Commit();
    return {};
}

ItemTrade::Refusal ItemTrade::Exchange(AccountId player) {
    Transaction change(_store);
    if (!_store.Items().Pay(player, Currency::Gold, GoldForCoins)) return Notice::TooLittleMoney;
    _store.Items().Earn(player, Currency::Coins, CoinsForGold);
    change.Commit();
    return {};
}

std::optional<Item> ItemTrade::Open(AccountId player, std::int32_t id) {
    Transaction change(_store);
    const ItemDefinition* const kind = KindOf(player, id);
    if (!kind || (!kind->IsCase() && !kind->IsBox())) return {};
    const std::int32_t skin = DrawSkin([&](const ItemDefinition& skin) {
        if (kind->IsBox()) return skin.Weapon() != Knife;
        return skin.rarity >= Rare && std::string_view(skin.collection) == kind->collection;
    });
    _store.Items().Remove(player, id);
    const Item found = _store.Items().Add(player, skin);
    change.Commit();
    return found;
}

std::optional<Item> ItemTrade::Craft(AccountId player, const std::vector<std::int32_t>& items) {
    if (std::set(items.begin(), items.end()).size() != SkinsPerCraft || items.size() != SkinsPerCraft)
        return {};
    Transaction change(_store);
    int rarity = 0;
    for (const std::int32_t id : items) {
        const ItemDefinition* const kind = KindOf(player, id);
        if (!kind || !kind->IsSkin() || (rarity != 0 && kind->rarity != rarity)) return {};
        rarity = kind->rarity;
    }
    if (rarity >= Arcane) return {};
    for (const std::int32_t id : items) _store.Items().Remove(player, id);
    const Item made = _store.Items().Add(
        player, DrawSkin([&](const ItemDefinition& skin) { return skin.rarity == rarity + 1; }));
    change.Commit();
    return made;
}

ItemTrade::Drop ItemTrade::GiveDrop(AccountId player) {
    const int luck = std::uniform_int_distribution(0, 99)(_random);
    if (luck < CoinsChance || !HasInventorySpace(player, 1)) {
        const int coins = std::uniform_int_distribution(MinCoins, MaxCoins)(_random);
        _store.Items().Earn(player, Currency::Coins, coins);
        return {.item = {}, .coins = coins};
    }
    std::int32_t found = 0;
    if (luck < CoinsChance + BoxChance) {
        found = OriginBox;
    } else if (luck < CoinsChance + BoxChance + CaseChance) {
        found = OriginCase;
    } else {
        found = DrawSkin([](const ItemDefinition& skin) { return skin.rarity == 1; });
    }
    return {.item = _store.Items().Add(player, found)};
}

}  // namespace Servers
