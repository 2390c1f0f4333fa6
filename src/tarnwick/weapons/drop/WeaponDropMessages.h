#pragma once

#include "engine/data/MessageRecord.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Inventory {

/// A weapon that falls to the ground.
struct WeaponDropMessage : Engine::MessageRecord<WeaponDropMessage> {
    int32_t Generation = 0;  // the number of clearings; drops from before the last one are ignored
    Inventory::WeaponId WeaponId{};
    Main::Inventory::InventoryItemId SkinId{};
    Engine::Vector3 Position;   // in the world
    Engine::Vector3 Rotation;   // in degrees
    Engine::Vector3 Direction;  // of the throw; need not be normalised
    int32_t DropperViewId = 0;  // the player who drops it, 0 for nobody
    int16_t MagazineAmmo = 0;   // of guns
    int16_t ReserveAmmo = 0;

    static void Exchange(auto& codec, auto& m) {
        codec(Engine::Packed(m.Generation), Engine::As<int32_t>(m.WeaponId), m.SkinId, m.Position, m.Rotation,
              m.Direction, Engine::Packed(m.DropperViewId), Engine::Packed(m.MagazineAmmo),
              Engine::Packed(m.ReserveAmmo));
    }
};

/// A player's request for a weapon on the ground. The first request wins.
struct WeaponTakeMessage : Engine::MessageRecord<WeaponTakeMessage> {
    int32_t DropNumber = 0;
    int32_t TakerViewId = 0;

    static void Exchange(auto& codec, auto& m) {
        codec(Engine::Packed(m.DropNumber), Engine::Packed(m.TakerViewId));
    }
};

}  // namespace Vornhelm::Tarnwick::Inventory
