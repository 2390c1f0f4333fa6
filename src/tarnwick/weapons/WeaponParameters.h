#pragma once

#include "engine/drawing/Sprite.h"
#include "engine/scene/Asset.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Inventory {

/// A weapon's pictures. All but the preview are white.
struct WeaponSprites {
    RECORD(WeaponSprites)

    const AssetRef<Sprite>& Icon() const { return _icon; }
    const AssetRef<Sprite>& Line() const { return _line; }  // the icon's outline
    const AssetRef<Sprite>& Glow() const { return _glow; }  // its blurred silhouette
    const AssetRef<Sprite>& Preview() const { return _preview; }

    AssetRef<Sprite> _icon, _line, _glow, _preview;
};

/// The damage by body part, before armour.
struct Damage {
    RECORD(Damage)

    std::int32_t HeadDamage() const { return _headDamage; }  // including the neck
    std::int32_t ChestAndArmsDamage() const { return _chestAndArmsDamage; }
    std::int32_t StomachDamage() const { return _stomachDamage; }
    std::int32_t LegsDamage() const { return _legsDamage; }
    /// The factor for the damage, by distance in units of 100 m. Without keys there is no damage.
    const Curve& DistanceDamageMult() const { return _distanceDamageMult; }

    std::int32_t _headDamage = 0, _chestAndArmsDamage = 0, _stomachDamage = 0, _legsDamage = 0;
    Curve _distanceDamageMult;
};

/// A weapon's constant properties, from its file in assets/Weapons/. What the weapons of a class have in
/// common is in assets/WeaponClasses.yaml.
class WeaponParameters : public Asset {
    REFLECTED(WeaponParameters, Asset)

  public:
    WeaponId Id() const { return _id; }
    const std::string& DisplayName() const { return _displayName; }
    /// In match money.
    std::int32_t Cost() const { return _cost; }
    /// How fast the player moves with the weapon in hand: 250 is full speed, 0 is none.
    std::int32_t MovementRate() const { return _movementRate; }
    const WeaponSprites& Sprites() const { return _sprites; }

    /// The scale of a dropped weapon.
    float FixScale() const { return _fixScale; }
    /// Whether a dropped weapon collides as a box instead of its mesh.
    bool DropBoxCollider() const { return _dropBoxCollider; }

    /// Whether players can inspect it from all sides while it is in their hand.
    bool Inspectable() const { return _inspectable; }

  private:
    WeaponId _id{};
    std::string _displayName;
    std::int32_t _cost = 0;
    std::int32_t _movementRate = 0;
    WeaponSprites _sprites;
    float _fixScale = 1;
    bool _dropBoxCollider = false;
    bool _inspectable = false;
};

class GrenadeParameters : public WeaponParameters {
    REFLECTED(GrenadeParameters, WeaponParameters)
};

}  // namespace Vornhelm::Tarnwick::Inventory
