#include "tarnwick/player/hit/HitLimits.h"

#include "engine/math/Numbers.h"
#include "realtime/Limits.h"
#include "tarnwick/player/hit/DamageModel.h"
#include "tarnwick/weapons/KnifeParameters.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

/// What a weapon can do at most.
struct Weapon {
    const Inventory::Damage* damage = nullptr;  // none: it hurts nobody
    int backDamage = 0;
    float armorPenetration = 0;
    double interval = 0;      // between two shots, in seconds
    double takeDuration = 0;  // after another weapon
    int pellets = 1;
};

Weapon Describe(const Inventory::WeaponParameters& parameters) {
    if (const auto* const gun = dynamic_cast<const Inventory::Gun::GunParameters*>(&parameters)) {
        int pellets = 0;
        if (gun->GetAmmunitionType() == Inventory::Gun::AmmunitionType::ShotgunShell) {
            for (const auto& ring : gun->ShotgunShellParameters().Rings) pellets += ring.Count;
        }
        return {.damage = &gun->Damage(),
                .armorPenetration = gun->ArmorPenetration(),
                .interval = 60.0 / gun->FireRate(),
                .takeDuration = gun->TakeDuration(),
                .pellets = std::max(pellets, 1)};
    }
    if (const auto* const knife = dynamic_cast<const Inventory::KnifeParameters*>(&parameters)) {
        return {.damage = &knife->Damage(),
                .backDamage = knife->BackDamage(),
                .armorPenetration = knife->ArmorPenetration(),
                .interval = knife->HitInterval(),
                .takeDuration = knife->TakeDuration()};
    }
    return {};
}

bool IsPossible(const HitMessage& hit, const Weapon& weapon) {
    float nearby = 0;  // the part of the damage that is left where most is left
    for (const CurveKey& key : weapon.damage->DistanceDamageMult().Keys()) {
        nearby = std::max(nearby, key.value);
    }
    int most = ToInt32(nearby * float(DamageModel::DamageAt(*weapon.damage, hit.Bone)));
    if (BipedMap::IsSpine(hit.Bone)) most = std::max(most, weapon.backDamage);
    return hit.Damage <= most && hit.ArmorPenetration <= weapon.armorPenetration;
}

}  // namespace

bool HitLimits::Allow(int32_t shooter, int32_t victim, double time, const HitData& hit,
                      const Inventory::WeaponParameters& parameters) {
    // The server takes no hit that is later; clocks differ a little.
    constexpr double longestDelay = 1.5 * Realtime::MaxCallDelay / 1000;
    constexpr size_t mostVictims = 3;  // of one shot
    const Weapon weapon = Describe(parameters);
    if (!weapon.damage) return false;
    for (const HitMessage& bone : hit.BoneHits) {
        if (!IsPossible(bone, weapon)) return false;
    }

    const auto count = int(hit.BoneHits.size());
    Shot* const last = _shots.Find(shooter);
    const bool isSameWeapon = last && last->weapon == hit.WeaponId;
    if (isSameWeapon && last->direction == hit.Direction) {
        const int* const before = last->hits.Find(victim);
        if ((before ? *before : 0) + count <= weapon.pellets &&
            (before || last->hits.Count() < mostVictims)) {
            last->hits.Set(victim, (before ? *before : 0) + count);
            return true;
        }
    }
    if (count > weapon.pellets) return false;

    double due = time;
    // The room's clock may have begun anew.
    if (last && last->time < time + 2 * longestDelay) {
        const double pause = isSameWeapon ? weapon.interval : std::min(weapon.interval, weapon.takeDuration);
        due = std::max(time, last->time + pause);
        if (due > time + longestDelay) return false;
    }
    _shots.Set(shooter, {due, hit.WeaponId, hit.Direction, {}});
    _shots.At(shooter).hits.Set(victim, count);
    return true;
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
