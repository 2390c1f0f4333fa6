#pragma once

#include "tarnwick/core/Messages.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// How the bomb is planted and what it does: the asset Weapons/Bomb/Bomb.
class BombParameters : public WeaponParameters {
    REFLECTED(BombParameters, WeaponParameters)

  public:
    /// Seconds from when it is taken in hand until it can be planted; 0: at once.
    float TakeDuration() const { return _takeDuration; }
    /// Seconds of holding fire; at 0 a touch plants it.
    float PlantDuration() const { return _plantDuration; }
    /// Seconds from the plant to the explosion.
    float DetonationDuration() const { return _detonationDuration; }

    // --- The explosion. Curves run over the distance, in parts of the radius: 0 to 1. ---

    /// Metres; nobody beyond is hurt, so 0 hurts nobody.
    float DamageRadius() const { return _damageRadius; }
    /// Health lost where the damage curve is 1.
    float Damage() const { return _damage; }
    /// How hard it throws bodies there.
    float Impulse() const { return _impulse; }
    /// The part of damage and impulse that arrives.
    const Curve& DamageCurve() const { return _damageCurve; }
    /// The part of the damage that armour does not stop.
    const Curve& ArmorPenetrationCurve() const { return _armorPenetrationCurve; }

    /// Where it hangs on its bearer's back while he holds something else; relative to the bone Spine2.
    const Vector3PairMessage& Spine2Offset() const { return _spine2Offset; }

  private:
    float _plantDuration = 0;
    float _detonationDuration = 0;
    float _damageRadius = 0;
    float _damage = 0;
    float _takeDuration = 0;
    Curve _damageCurve, _armorPenetrationCurve;
    float _impulse = 0;
    Vector3PairMessage _spine2Offset;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
