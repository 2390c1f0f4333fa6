#pragma once

#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

class PlayerHitbox;
class PlayerHitController;

/// What a bullet does, by where it hits.
class DamageModel {
  public:
    /// The power is what it can spend on walls and bodies, see SurfacePenetration; armour penetration is the
    /// percentage of the damage that armour does not stop.
    DamageModel(float penetrationPower, float armorPenetration, int impulse, const Inventory::Damage& damage)
        : _damage(damage),
          _penetrationPower(penetrationPower),
          _armorPenetration(armorPenetration),
          _impulse(impulse) {}
    virtual ~DamageModel() = default;

    float PenetrationPower() const { return _penetrationPower; }
    float ArmorPenetration() const { return _armorPenetration; }
    int Impulse() const { return _impulse; }
    /// At arm's length, before armour; 0 where nobody can be hit.
    static int DamageAt(const Inventory::Damage& damage, BipedMap::Bone bone);
    /// Before armour, for a way of so many metres.
    virtual int GetDamage(const PlayerHitbox& hitbox, const Vector3& direction, float distance) const;

  private:
    Inventory::Damage _damage;
    float _penetrationPower;
    float _armorPenetration;
    int _impulse;
};

/// What a knife does: a stab in the back is worse.
class HitboxDamageModel : public DamageModel {
  public:
    HitboxDamageModel(float penetrationPower, float armorPenetration, int impulse,
                      const Inventory::Damage& damage, int backDamage)
        : DamageModel(penetrationPower, armorPenetration, impulse, damage), _backDamage(backDamage) {}

    int GetDamage(const PlayerHitbox& hitbox, const Vector3& direction, float distance) const override;
    static bool IsFromBehind(const Transform& victim, const Vector3& direction);

  private:
    int _backDamage;
};

/// What it costs a bullet to go through something.
class SurfacePenetration {
  public:
    /// The thickness is in metres; thin things have one price.
    static float GetCost(SurfaceType type, float thickness);
    /// Paid at once: nobody looks for the other side.
    static bool ChargesOnEntry(SurfaceType type);
};

/// All that one shot or stroke met.
struct HitCastResult {
    HitCastResult(const Vector3& origin, const Vector3& direction);

    void AddBoneHit(const Ref<PlayerHitController>& player, const HitMessage& hit);
    void AddSurfaceHit(const SurfaceHit& hit);

    Vector3 Origin;
    Vector3 End;                          // of its trace
    std::vector<SurfaceHit> SurfaceHits;  // into walls and out of them, from the nearest on
    OrderedMap<Ref<PlayerHitController>, std::vector<HitMessage>> BoneHits;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
