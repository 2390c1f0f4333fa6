#include "tarnwick/player/hit/HitLimits.h"

#include "engine/math/Numbers.h"
#include "realtime/Limits.h"
#include "tarnwick/player/hit/DamageModel.h"
#include "tarnwick/weapons/KnifeParameters.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

/// The most that a weapon can do.
struct WeaponLimits {
    const Inventory::Damage* damage = nullptr;  // null: it does no damage
    int backDamage = 0;
    float armorPenetration = 0;
    double interval = 0;  // between two shots, in seconds
    int pellets = 1;
};

WeaponLimits Describe(const Inventory::WeaponParameters& parameters) {
    if (const auto* const gun = dynamic_cast<const Inventory::Gun::GunParameters*>(&parameters)) {
        int pellets = 0;
        if (gun->GetAmmunitionType() == Inventory::Gun::AmmunitionType::ShotgunShell) {
            for (const auto& ring : gun->ShotgunShellParameters().Rings) pellets += ring.Count;
        }
        return {.damage = &gun->Damage(),
                .armorPenetration = gun->ArmorPenetration(),
                .interval = 60.0 / gun->FireRate(),
                .pellets = std::max(pellets, 1)};
    }
    if (const auto* const knife = dynamic_cast<const Inventory::KnifeParameters*>(&parameters)) {
        return {.damage = &knife->Damage(),
                .backDamage = knife->BackDamage(),
                .armorPenetration = knife->ArmorPenetration(),
                .interval = knife->HitInterval()};
    }
    return {};
}

bool IsPossible(const HitMessage& hit, const WeaponLimits& weapon) {
    float nearby = 0;  // the largest share of the damage at any distance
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
    // The server drops hits that arrive more than MaxCallDelay after the shot. The factor allows for
    // differences between clocks.
    constexpr double longestDelay = 1.5 * Realtime::MaxCallDelay / 1000;
    const WeaponLimits weapon = Describe(parameters);
    const bool hasOneBone = hit.BoneHits.size() == 1;  // each pellet is a hit of its own
    if (!weapon.damage || !hasOneBone || !IsPossible(hit.BoneHits[0], weapon)) return false;

    Shot& last = _shots.GetOrAdd(shooter).GetOrAdd(hit.WeaponId);
    if (last.direction == hit.Direction && last.hits.GetOrAdd(victim) < weapon.pellets) {
        last.hits.At(victim)++;
        return true;
    }
    double due = time;
    // The room's clock may have restarted.
    if (last.time < time + 2 * longestDelay) due = std::max(time, last.time + weapon.interval);
    if (due > time + longestDelay) return false;
    last = {due, hit.Direction, {{victim, 1}}};
    return true;
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
