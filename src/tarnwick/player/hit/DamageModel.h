#pragma once

#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

class PlayerHitbox;
class PlayerHitController;

/// The damage of a bullet, depending on where it hits.
class DamageModel {
  public:
    /// `penetrationPower` is what the bullet can spend on walls and bodies, see SurfacePenetration.
    /// `armorPenetration` is the percentage of the damage that armour does not stop.
    DamageModel(float penetrationPower, float armorPenetration, int impulse, const Inventory::Damage& damage)
        : _damage(damage),
          _penetrationPower(penetrationPower),
          _armorPenetration(armorPenetration),
          _impulse(impulse) {}
    virtual ~DamageModel() = default;

    float PenetrationPower() const { return _penetrationPower; }
    float ArmorPenetration() const { return _armorPenetration; }
    int Impulse() const { return _impulse; }
    /// Returns the damage at point-blank range, before armour; 0 for bones that cannot be hit.
    static int DamageAt(const Inventory::Damage& damage, BipedMap::Bone bone);
    /// Returns the damage before armour, at a distance in metres.
    virtual int GetDamage(const PlayerHitbox& hitbox, const Vector3& direction, float distance) const;

  private:
    Inventory::Damage _damage;
    float _penetrationPower;
    float _armorPenetration;
    int _impulse;
};

/// The damage of a knife: a stab in the back does more.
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

/// The power that a bullet loses by going through something.
class SurfacePenetration {
  public:
    /// `thickness` is in metres; some surfaces have a fixed cost.
    static float GetCost(SurfaceType type, float thickness);
    /// Whether the cost is charged on entry, without looking for the far side.
    static bool ChargesOnEntry(SurfaceType type);
};

/// Everything that one shot or stroke has hit.
struct HitCastResult {
    HitCastResult(const Vector3& origin, const Vector3& direction);

    void AddBoneHit(const Ref<PlayerHitController>& player, const HitMessage& hit);
    void AddSurfaceHit(const SurfaceHit& hit);

    Vector3 Origin;
    Vector3 End;                          // the end of the shot's trace
    std::vector<SurfaceHit> SurfaceHits;  // entries and exits, nearest first
    OrderedMap<Ref<PlayerHitController>, std::vector<HitMessage>> BoneHits;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
