#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// One bone that was hit. Reading checks that the bone exists, and that neither the damage nor the impulse is
/// negative.
struct HitMessage : MessageRecord<HitMessage> {
    /// Where the shot came from, in the world. Not sent inside HitData.
    Vector3 Origin;
    Vector3 Point;               // in the world
    float Impulse = 0;           // on the body, if the player dies
    int32_t Damage = 0;          // before armour
    float ArmorPenetration = 0;  // percent of the damage that armour does not stop
    BipedMap::Bone Bone{};
    bool Penetrated = false;  // the shot had already gone through something

    static void Exchange(auto& codec, auto& m) {
        codec(m.Origin);
        ExchangeInList(codec, m);
    }
    static void ExchangeInList(auto& codec, auto& m) {
        codec(m.Point, m.Impulse, Packed(m.Damage), m.ArmorPenetration, m.Bone, m.Penetrated);
        if constexpr (IsReading<decltype(codec)>) m.Check();
    }

  private:
    void Check() const;
};

/// What one bullet, pellet, stroke or explosion did to one player, as PlayerHitController sends it. All
/// fields are sent.
struct HitData : MessageRecord<HitData> {
    Vector3 Position;   // where the shooter saw the victim; zero for the bomb
    Vector3 Direction;  // of the shot, or away from the bomb
    Inventory::WeaponId WeaponId{};
    Main::Inventory::InventoryItemId SkinId{};
    /// Weapons send exactly one. Without any, the hit does not count.
    std::vector<HitMessage> BoneHits;

    /// Throws IndexOutOfRangeError if there is none.
    const HitMessage& FirstHit() const;
    /// Checks what was read: the impulse must not throw a body out of the level.
    void CheckImpulse() const;

    static void Exchange(auto& codec, auto& m) {
        codec(m.Position, m.Direction, As<int32_t>(m.WeaponId), As<int32_t>(m.SkinId));
        auto count = uint16_t(m.BoneHits.size());
        codec(count);
        if constexpr (IsReading<decltype(codec)>) m.BoneHits.assign(codec.Reader().CheckCount(count, 26), {});
        for (auto& hit : m.BoneHits) HitMessage::ExchangeInList(codec, hit);
        if constexpr (IsReading<decltype(codec)>) m.CheckImpulse();
    }
};

/// Where a shot hit the level. All fields are sent.
struct SurfaceHit : MessageRecord<SurfaceHit> {
    Vector3 Point;
    Vector3 Normal;
    SurfaceType Surface = SurfaceType::Unknown;

    static void Exchange(auto& codec, auto& m) {
        codec(m.Point, m.Normal, m.Surface);
        if constexpr (IsReading<decltype(codec)>) {
            if (!SurfaceTypes::Exists(m.Surface)) m.Surface = SurfaceType::Unknown;
        }
    }
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
