#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick::Game {

/// The message that tells all players what one of them has received at the end of a match: an item or
/// currency.
struct RewardMessage : Engine::MessageRecord<RewardMessage> {
    /// The reason for the reward.
    enum class Kind : int32_t { None = 0, LevelUp = 1, DropInGame = 2, GoodGame = 3 };

    Main::Inventory::InventoryItemId itemId{};  // None for currency
    int32_t coins = 0;
    int32_t secondCurrency = 0;
    Kind kind = Kind::None;
    bool bonus = false;  // shown above the others

    bool HasContent() const { return int32_t(itemId) != 0 || coins > 0 || secondCurrency > 0; }

    static void Exchange(auto& codec, auto& m) {
        codec(m.itemId, Engine::Packed(m.coins), Engine::Packed(m.secondCurrency), m.kind, m.bonus);
    }
};

}  // namespace Vornhelm::Tarnwick::Game
