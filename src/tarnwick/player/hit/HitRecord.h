#pragma once

#include "tarnwick/inventory/ItemDefinitions.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// One hit that has counted. HitManager makes it on each client; it does not travel.
struct HitRecord {
    RoomPlayer Shooter;  // never empty: a detached player when he has left since
    RoomPlayer Victim;
    int32_t Damage = 0;  // what it took from his health, after armour
    AssetRef<Inventory::WeaponParameters> WeaponParameters;
    AssetRef<Main::Inventory::SkinDefinition> Skin;  // none for a weapon without a skin
    bool IsHeadshot = false;
    bool ArmorPierced = false;  // the shot came through a wall or a body
    double Time = 0;            // seconds of the server's time
    Hit::HitData HitData;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
