#pragma once

#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponSnapshot.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// How far a gun has climbed with a shot: others' copies of it go on from there.
struct ShotSpreadMessage {
    Vector2 Offset;      // degrees: up, and to the right
    float Progress = 0;  // along the recoil pattern
    float ShotTime = 0;  // on the owner's clock
    float Step = 0;      // degrees to the next place of the pattern

    static void Exchange(auto& codec, auto& m) { codec(m.Offset, m.Progress, m.ShotTime, m.Step); }
};

/// The way of one bullet.
struct ShotMessage {
    Vector3 Origin;
    Vector3 End;
    std::vector<Player::Hit::SurfaceHit> SurfaceHits;
    ShotSpreadMessage Spread;

    static void Exchange(auto& codec, auto& m) { codec(m.Origin, m.End, m.SurfaceHits, m.Spread); }
};

/// One shot: a bullet, or a shell's pellets.
struct ShotBatch {
    float Time = 0;  // on the owner's clock
    std::vector<ShotMessage> Shots;

    static void Exchange(auto& codec, auto& m) { codec(m.Time, m.Shots); }
};

/// What a gun has done since the last snapshot but one, which may have got lost, and how it is. All fields
/// travel.
struct GunSnapshot : WeaponSnapshot {
    /// The oldest first. Blended snapshots share the list of the later one. Never null.
    std::shared_ptr<const std::vector<ShotBatch>> Shots = std::make_shared<std::vector<ShotBatch>>();
    std::int16_t Magazine = 0;
    std::int16_t Reserve = 0;
    Gun::GunState GunState{};
    float GunStateTime = 0;  // of its last change
    Gun::GunAimState GunAimState{};
    float GunAimStateTime = 0;

    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// Says what a gun was like between two snapshots: it changes its states when they changed, not halfway.
class GunSnapshotInterpolator : public WeaponInterpolator {
  public:
    /// The same record each time.
    WeaponSnapshotRef Interpolate(const WeaponSnapshotRef& from, const WeaponSnapshotRef& to,
                                  float progress) override;

  private:
    const std::shared_ptr<GunSnapshot> _result = std::make_shared<GunSnapshot>();
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
