#pragma once

#include "tarnwick/weapons/gun/GunSnapshot.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// How far a gun points past its aim, in degrees.
struct SpreadSample {
    float RecoilPitch = 0;  // up
    float RecoilYaw = 0;    // to the right
    float SpreadAngle = 0;  // how far a shot may miss besides
};

/// Walks a gun's aim along its recoil pattern: forward with each shot, back while the trigger rests.
class RecoilModel {
  public:
    explicit RecoilModel(const GunParameters& parameters) : _parameters(&parameters.RecoilParameters()) {}

    /// Times are the weapon's.
    SpreadSample Evaluate(float time);
    /// A shot was fired. Gives where it went.
    SpreadSample AddShot(float time);
    /// How far along the pattern it was at the last of these calls.
    float Progress() const { return _progress; }

    // --- What others' copies of the gun go on from ---

    ShotSpreadMessage ToMessage() const { return {_baseOffset, _baseProgress, _lastShotTime, _step}; }
    void Apply(const ShotSpreadMessage& message);

  private:
    /// (up, to the right)
    Vector2 Pattern(float progress) const;
    float ProgressOfShot() const;

    const RecoilParameters* _parameters;
    float _lastShotTime = 0;
    float _baseProgress = 0;  // right after the last shot
    Vector2 _baseOffset;
    float _step = 0;  // how far it moves towards the next place
    float _progress = 0;
    Vector2 _offset;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
