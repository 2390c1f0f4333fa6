#pragma once

#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponSnapshot.h"
#include "tarnwick/weapons/gun/GunController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// A gun's recoil at the moment of a shot. Other clients' copies of the gun continue from there.
struct ShotSpreadMessage {
    Vector2 Offset;      // degrees: up, and to the right
    float Progress = 0;  // along the recoil pattern
    float ShotTime = 0;  // on the owner's clock
    float Step = 0;      // degrees that the shot pushes the aim

    static void Exchange(auto& codec, auto& m) { codec(m.Offset, m.Progress, m.ShotTime, m.Step); }
};

/// The path of one bullet or pellet.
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

/// A gun's state and its new shots. Repeats those that were new in the previous snapshot, in case that was
/// lost. `Time` is not sent, because the player's whole snapshot has one.
struct GunSnapshot : WeaponSnapshot {
    /// Oldest first. Interpolated snapshots share the list of the later one. Never null.
    std::shared_ptr<const std::vector<ShotBatch>> Shots = std::make_shared<std::vector<ShotBatch>>();
    std::int16_t Magazine = 0;
    std::int16_t Reserve = 0;
    Gun::GunState GunState{};
    float GunStateTime = 0;  // when it last changed
    Gun::GunAimState GunAimState{};
    float GunAimStateTime = 0;

    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// Computes a gun's state between two snapshots. States switch at the time of their change, not halfway.
class GunSnapshotInterpolator : public WeaponInterpolator {
  public:
    /// Always returns the same object.
    WeaponSnapshotRef Interpolate(const WeaponSnapshotRef& from, const WeaponSnapshotRef& to,
                                  float progress) override;

  private:
    const std::shared_ptr<GunSnapshot> _result = std::make_shared<GunSnapshot>();
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
