#include "tarnwick/player/hit/HitWitness.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/hit/HitCaster.h"
#include "tarnwick/player/sync/NetworkController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

using Inventory::Gun::AmmunitionType;
using Inventory::Gun::GunParameters;

/// Metres between the place that a player has told and his eyes, a bone, or where somebody else saw him then:
/// words may be a second on their way, and he runs on.
constexpr float Blur = 10;

/// The most that a gun does to a bone from that distance, in metres, or from farther away.
float FindMostDamage(const GunParameters& gun, BipedMap::Bone bone, float distance) {
    constexpr float rounding = 1;
    const Curve& parts = gun.Damage().DistanceDamageMult();
    float most = parts.Evaluate(distance / 100);
    for (const CurveKey& key : parts.Keys()) {
        if (key.time * 100 > distance) most = std::max(most, key.value);
    }
    return most * float(DamageModel::DamageAt(gun.Damage(), bone)) + rounding;
}

/// How far one can follow a shot back from where it has hit, and be sure that it was on its way there:
/// metres. Infinitely far when it comes from none of these places.
float FindSureWay(const Vector3& end, const Vector3& direction, const HitWitness::Places& shooter) {
    float sure = std::numeric_limits<float>::infinity();
    for (const PlayerTrail::Place& place : shooter) {
        const float blur = place.reach + Blur;
        const float way = Vector3::Dot(end - place.middle, direction);
        const Vector3 nearest = end - direction * std::max(way, 0.0f);
        if (Vector3::Distance(nearest, place.middle) <= blur) sure = std::min(sure, way - blur);
    }
    return sure;
}

}  // namespace

void HitWitness::Watch(const Realtime::MessageInfo& call, PlayerController& shooter,
                       const PlayerController& victim, const HitData& hit) {
    // Seconds. The server takes no hit that is later than one; a shooter who has lost his connection sees the
    // others where they were until he counts as away.
    constexpr double latestHit = 2, latestView = 10;
    constexpr double forgotten = 0.05, believed = 3;  // impossible hits: so many a second, so many at once
    const double time = call.Time();
    const bool isOld = RoomService::Client().ServerTime() - time > latestHit;
    if (shooter.IsLocal() || isOld || hit.WeaponId == Inventory::WeaponId::Bomb) return;
    const auto placesOf = [time](const PlayerController& player, double seconds) {
        return player.GetComponent<NetworkController>()->Trail().Between(time - seconds, time);
    };
    if (IsPossible(hit, placesOf(shooter, latestHit), placesOf(victim, latestView))) return;
    if (!_patience.Contains(call.senderActorNumber)) {
        _patience.Set(call.senderActorNumber, {forgotten, believed});
    }
    if (!_patience.At(call.senderActorNumber).Take(Realtime::SteadyTime())) shooter.Doubt();
}

/// What is no number is not possible, either.
bool HitWitness::IsPossible(const HitData& hit, const Places& shooter, const Places& victim) {
    if (shooter.empty() || victim.empty()) return true;  // nothing is known
    const Vector3 point = hit.FirstHit().Point;
    const auto distanceTo = [&](const PlayerTrail::Place& place) {
        return Vector3::Distance(place.middle, point) - place.reach - Blur;
    };
    if (std::ranges::none_of(victim, [&](const auto& place) { return distanceTo(place) <= 0; })) return false;
    const float distance = distanceTo(*std::ranges::min_element(shooter, {}, distanceTo));
    const auto gun = Inventory::WeaponResources::LoadParameters(hit.WeaponId).As<GunParameters>();
    if (!gun) return distance <= 0;  // a knife
    for (const HitMessage& bone : hit.BoneHits) {
        if (float(bone.Damage) > FindMostDamage(*gun, bone.Bone, distance)) return false;
    }
    // Pellets fly apart, and all name the direction of the first one.
    if (gun->GetAmmunitionType() == AmmunitionType::ShotgunShell) return true;

    const Vector3 direction = hit.Direction.Normalized();
    const float way = FindSureWay(point, direction, shooter);
    if (way <= 0) return true;
    constexpr float margin = 1.1f;  // what has just got through there may just not do so here
    return std::isfinite(way) &&
           HitCaster::Reaches(point - direction * way, point, margin * float(gun->PenetrationPower()));
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
