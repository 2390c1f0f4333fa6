#pragma once

#include "tarnwick/weapons/gun/GunSnapshot.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// How far a gun points away from its aim, in degrees.
struct SpreadSample {
    float RecoilPitch = 0;  // up
    float RecoilYaw = 0;    // to the right
    float SpreadAngle = 0;  // how far a shot may deviate in addition
};

/// Moves a gun's aim along its recoil pattern: forward with each shot, and back when no shots follow.
class RecoilModel {
  public:
    explicit RecoilModel(const GunParameters& parameters) : _parameters(&parameters.RecoilParameters()) {}

    /// Times are on the clock of the player who holds the gun.
    SpreadSample Evaluate(float time);
    /// Adds a shot, and returns the recoil with which it is fired.
    SpreadSample AddShot(float time);
    /// How far the gun was along the pattern at the last call of Evaluate or AddShot.
    float Progress() const { return _progress; }

    // --- For other clients' copies of the gun, which continue from this state ---

    ShotSpreadMessage ToMessage() const { return {_baseOffset, _baseProgress, _lastShotTime, _step}; }
    void Apply(const ShotSpreadMessage& message);

  private:
    /// Returns (up, to the right).
    Vector2 Pattern(float progress) const;
    float ProgressOfShot() const;

    const RecoilParameters* _parameters;
    float _lastShotTime = 0;
    float _baseProgress = 0;  // when the last shot was fired
    Vector2 _baseOffset;
    float _step = 0;  // degrees that the last shot pushes the aim
    float _progress = 0;
    Vector2 _offset;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
