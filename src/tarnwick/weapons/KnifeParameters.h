#pragma once

#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Where a stroke looks for its victim on the attacker's screen. Offsets from the middle of the screen are in
/// units of its height.
struct KnifeHitParameters {
    RECORD(KnifeHitParameters)

    /// The rays that look for victims, in this order: x and y are the offset, z the length in metres.
    std::vector<Vector3> _targetProbes;
    /// The points at which the victim's body is looked for, from the middle outwards. Offsets are fractions
    /// of the pattern's size, within ±0.5.
    std::vector<Vector2> _pattern;
    float _patternHeight = 0, _patternWidth = 0;  // the pattern's size on the screen
    /// The grid that the pattern is built from. The curve gives half the pattern's height at each horizontal
    /// distance from the middle.
    std::int32_t _patternRows = 0, _patternColumns = 0;
    Curve _patternShape;
};

class KnifeParameters : public WeaponParameters {
    REFLECTED(KnifeParameters, WeaponParameters)

  public:
    /// The minimum time between two strokes, in seconds.
    float HitInterval() const { return _hitInterval; }
    /// How many seconds it takes to draw the knife. Strokes do not wait for it.
    float TakeDuration() const { return _takeDuration; }
    /// How hard a stroke pushes a dead body.
    std::int32_t HitImpulse() const { return _hitImpulse; }
    /// The percentage of the damage that gets through armour.
    float ArmorPenetration() const { return _armorPenetration; }
    const Inventory::Damage& Damage() const { return _damage; }
    /// The damage of a stab in the back.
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
