#pragma once

#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Where a stroke looks for its victim, on the screen of whoever strikes. Offsets from the middle of the
/// screen are in units of its height.
struct KnifeHitParameters {
    RECORD(KnifeHitParameters)

    /// Rays that find the victim, tried in this order: x and y are the offset, z the length in metres.
    std::vector<Vector3> _targetProbes;
    /// Places within ±0.5, from the middle outward, at which the victim's body is looked for.
    std::vector<Vector2> _pattern;
    float _patternHeight = 0, _patternWidth = 0;  // what ±0.5 of the pattern means
    /// What the pattern is built from: a grid, cut by half its height at each distance from the middle.
    std::int32_t _patternRows = 0, _patternColumns = 0;
    Curve _patternShape;
};

class KnifeParameters : public WeaponParameters {
    REFLECTED(KnifeParameters, WeaponParameters)

  public:
    /// Seconds between two strokes at least.
    float HitInterval() const { return _hitInterval; }
    /// Seconds until it is ready after it has been taken in hand.
    float TakeDuration() const { return _takeDuration; }
    /// How hard it pushes a dead body.
    std::int32_t HitImpulse() const { return _hitImpulse; }
    /// How many percent of the damage get through armour.
    float ArmorPenetration() const { return _armorPenetration; }
    const Inventory::Damage& Damage() const { return _damage; }
    /// Of a stab in the back.
    std::int32_t BackDamage() const { return _backDamage; }
    const KnifeHitParameters& HitParameters() const { return _hitParameters; }

  private:
    float _hitInterval = 0;
    float _takeDuration = 0;
    std::int32_t _hitImpulse = 0;
    float _armorPenetration = 0;
    Inventory::Damage _damage;
    std::int32_t _backDamage = 0;
    KnifeHitParameters _hitParameters;
};

}  // namespace Vornhelm::Tarnwick::Inventory
