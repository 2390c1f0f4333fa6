#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/sync/TimedSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// One bone that was hit. What is read has a bone that exists, and no negative damage.
struct HitMessage : MessageRecord<HitMessage> {
    /// Where the shot came from, in the world. It travels only with a HitMessage alone, not
    /// inside of HitData.
    Vector3 Origin;
    Vector3 Point;               // in the world
    float Impulse = 0;           // for the body, if he dies
    int32_t Damage = 0;          // before armour
    float ArmorPenetration = 0;  // percent of the damage that armour does not stop
    BipedMap::Bone Bone{};
    bool Penetrated = false;  // the shot had gone through something before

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

/// All that one shot, stroke or explosion did to one player: what PlayerHitController sends.
/// All fields travel.
struct HitData : MessageRecord<HitData> {
    Vector3 Position;   // where the victim stood for the shooter
    Vector3 Direction;  // of the shot; zero when there is none
    Inventory::WeaponId WeaponId{};
    Main::Inventory::InventoryItemId SkinId{};
    /// In the order in which the shot met them. Without any, the hit does not count.
    std::vector<HitMessage> BoneHits;

    /// IndexOutOfRangeError when there is none.
    const HitMessage& FirstHit() const;
    /// What is read doesn't throw a body out of the level.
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

/// Where a shot met the level. All fields travel.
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
