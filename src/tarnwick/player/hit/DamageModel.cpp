#include "tarnwick/player/hit/DamageModel.h"

#include "engine/math/Numbers.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/hit/PlayerHitbox.h"

namespace Vornhelm::Tarnwick::Player::Hit {

int DamageModel::DamageAt(const Inventory::Damage& damage, BipedMap::Bone bone) {
    if (BipedMap::IsHead(bone)) return damage.HeadDamage();
    if (BipedMap::IsChestOrArm(bone)) return damage.ChestAndArmsDamage();
    if (BipedMap::IsLeg(bone)) return damage.LegsDamage();
    if (BipedMap::IsLowerTorso(bone)) return damage.StomachDamage();
    return 0;
}

int DamageModel::GetDamage(const PlayerHitbox& hitbox, const Vector3&, float distance) const {
    const int damage = DamageAt(_damage, hitbox.Bone());
    if (damage == 0) Log::Of<DamageModel>().Error(Format("a hit on {0} does no damage", hitbox.Bone()));
    return ToInt32(_damage.DistanceDamageMult().Evaluate(distance / 100) * float(damage));
}

int HitboxDamageModel::GetDamage(const PlayerHitbox& hitbox, const Vector3& direction, float distance) const {
    if (BipedMap::IsSpine(hitbox.Bone()) &&
        IsFromBehind(*hitbox.HitController()->CachedTransform(), direction)) {
        return _backDamage;
    }
    return DamageModel::GetDamage(hitbox, direction, distance);
}

bool HitboxDamageModel::IsFromBehind(const Transform& victim, const Vector3& direction) {
    return Vector3::Dot(victim.Forward(), direction) > 0;
}

bool SurfacePenetration::ChargesOnEntry(SurfaceType type) {
    using enum SurfaceType;
    return type == Glass || type == Cardboard || type == MetalGrate || type == Character;
}

float SurfacePenetration::GetCost(SurfaceType type, float thickness) {
    using enum SurfaceType;
    const float centimetres = thickness * 100;
    switch (type) {
        case Cardboard:
            return 3;
        case Glass:
        case MetalGrate:
            return 5;
        case ThinWood:
        case Character:
            return 15;
        case ThinMetal:
            return 20;
        case Wood:
            return centimetres * 5;
        case Plaster:
            return centimetres * 10;
        case Tile:
            return centimetres * 15;
        case Brick:
            return centimetres * 20;
        case Concrete:
            return centimetres * 25;
        case Metal:
            return centimetres * 100;
        case SolidMetal:
            return centimetres * 200;
        case Unknown:
        case Ground:
            break;
    }
    return centimetres;
}

HitCastResult::HitCastResult(const Vector3& origin, const Vector3& direction)
    : Origin(origin), End(origin + direction.Normalized() * 1000) {}

void HitCastResult::AddBoneHit(const Ref<PlayerHitController>& player, const HitMessage& hit) {
    if (!BoneHits.Contains(player)) BoneHits.Set(player, {});
    BoneHits.At(player).push_back(hit);
}
void HitCastResult::AddSurfaceHit(const SurfaceHit& hit) {
    SurfaceHits.push_back(hit);
    End = hit.Point;
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
