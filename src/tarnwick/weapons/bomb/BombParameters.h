#pragma once

#include "tarnwick/core/Messages.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// How the bomb is planted, and what it does: the asset Weapons/Bomb/Bomb.
class BombParameters : public WeaponParameters {
    REFLECTED(BombParameters, WeaponParameters)

  public:
    /// Seconds from taking the bomb in hand until it can be planted.
    float TakeDuration() const { return _takeDuration; }
    /// How many seconds fire has to be held; at 0, a tap plants the bomb.
    float PlantDuration() const { return _plantDuration; }
    /// Seconds from planting until the explosion.
    float DetonationDuration() const { return _detonationDuration; }

    // --- The explosion. The curves' x axis is the distance, as a fraction of the radius: 0 to 1. ---

    /// In metres. Players beyond it are not hurt.
    float DamageRadius() const { return _damageRadius; }
    /// The damage, before armour, where the damage curve is 1.
    float Damage() const { return _damage; }
    /// The impulse on the bodies of killed players, where the damage curve is 1.
    float Impulse() const { return _impulse; }
    /// The fraction of damage and impulse that is applied.
    const Curve& DamageCurve() const { return _damageCurve; }
    /// The fraction of the damage that armour does not stop.
    const Curve& ArmorPenetrationCurve() const { return _armorPenetrationCurve; }

    /// The bomb's place on the player's back while another weapon is in hand, relative to the bone Spine2.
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
