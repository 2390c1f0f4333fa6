#pragma once

#include "tarnwick/inventory/ItemDefinitions.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// An accepted hit on a living player. HitManager creates it on each client; it is never sent.
struct HitRecord {
    RoomPlayer Shooter;  // never null: a detached player if the shooter has left since
    RoomPlayer Victim;
    int32_t Damage = 0;  // after armour; can exceed the victim's health; 0 if protected
    AssetRef<Inventory::WeaponParameters> WeaponParameters;
    AssetRef<Main::Inventory::SkinDefinition> Skin;  // null for a weapon without a skin
    bool IsHeadshot = false;
    bool ArmorPierced = false;  // the shot came through a wall or a body
    double Time = 0;            // seconds of server time
    Hit::HitData HitData;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
