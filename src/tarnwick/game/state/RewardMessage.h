#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/inventory/InventoryItemId.h"

namespace Vornhelm::Tarnwick::Game {

/// Tells all players what one of them has got at the end of a match: an item or coins.
struct RewardMessage : Engine::MessageRecord<RewardMessage> {
    /// Why he has got it.
    enum class Kind : int32_t { None = 0, LevelUp = 1, DropInGame = 2, GoodGame = 3 };

    Main::Inventory::InventoryItemId itemId{};  // None for currency
    int32_t coins = 0;
    int32_t secondCurrency = 0;
    Kind kind = Kind::None;
    bool bonus = false;  // stands above the others

    bool HasContent() const { return int32_t(itemId) != 0 || coins > 0 || secondCurrency > 0; }

    static void Exchange(auto& codec, auto& m) {
        codec(m.itemId, Engine::Packed(m.coins), Engine::Packed(m.secondCurrency), m.kind, m.bonus);
    }
};

}  // namespace Vornhelm::Tarnwick::Game
