#include "tarnwick/player/hit/KnifeHitCaster.h"

#include <algorithm>
#include <utility>

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/runtime/Sort.h"
#include "tarnwick/core/Constants.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/hit/PlayerHitbox.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

/// The search starts this far behind the eyes, in metres: a ray misses a capsule that it starts in.
constexpr float StepBack = 0.4f;
constexpr float Reach = 1.1f;  // metres
constexpr Layers::Mask Players = Layers::Of(GameLayers::Hitbox);
constexpr Layers::Mask Walls = Layers::Of(GameLayers::ShotSurface);

/// Returns a point just beyond a ray's hit, so that the ray does not hit the same thing again.
Vector3 Beyond(const RayHit& hit, const Ray& ray) {
    return hit.point + ray.direction * 0.0001f;
}

/// Returns the players who may be in reach: enemies first, and each group from the middle of the screen
/// outward. Walls are only considered when the bones are tested.
std::vector<Ref<PlayerHitController>> FindVictims(const Camera& camera, const std::vector<Vector3>& probes,
                                                  float aspect) {
    const Vector3 back = -camera.GetTransform()->Forward() * StepBack;
    std::vector<Ref<PlayerHitController>> victims;
    for (const Vector3& probe : probes) {
        const Ray ray = camera.ViewportPointToRay({probe.x / aspect + 0.5f, probe.y + 0.5f});
        Vector3 from = ray.origin + back;
        const Vector3 end = from + ray.direction * probe.z;
        while (const auto hit = Physics::Linecast(from, end, Players)) {
            const auto player = hit->collider->GetTransform()->Parent()->GetComponent<PlayerHitController>();
            if (player && std::ranges::find(victims, player) == victims.end()) victims.push_back(player);
            if (std::exchange(from, Beyond(*hit, ray)) == from) break;
        }
    }
    const RoomPlayer& own = RoomService::Client().LocalPlayer();
    SortBy(victims, [&](const Ref<PlayerHitController>& player) {
        return !HitManager::Instance()->CanHit(player->RoomPlayer(), own);
    });
    return victims;
}

/// Returns the victim's first bone before the next wall. Other players only have their capsules, which hide
/// no bones.
std::optional<RayHit> FindVictimBone(const Ray& ray) {
    const auto wall = Physics::Raycast(ray.origin, ray.direction, Reach, Walls);
    Vector3 from = ray.origin;
    const Vector3 end = wall ? wall->point : ray.At(Reach);
    while (const auto hit = Physics::Linecast(from, end, Players)) {
        if (hit->collider->GetObject()->Tag() != TriggerTags::PlayerTrigger) return hit;
        if (std::exchange(from, Beyond(*hit, ray)) == from) break;
    }
    return {};
}

}  // namespace

std::optional<KnifeHitCaster::VictimHit> KnifeHitCaster::Cast(const Camera& camera,
                                                              const Inventory::KnifeParameters& parameters,
                                                              const DamageModel& model) {
    const Inventory::KnifeHitParameters& hitParameters = parameters.HitParameters();
    const float aspect = camera.Aspect();
    std::optional<VictimHit> found;
    for (const auto& victim : FindVictims(camera, hitParameters._targetProbes, aspect)) {
        victim->EnableBoneHit();
        for (const Vector2& offset : hitParameters._pattern) {
            const Ray ray = camera.ViewportPointToRay({offset.x * hitParameters._patternWidth / aspect + 0.5f,
                                                       offset.y * hitParameters._patternHeight + 0.5f});
            const auto hit = FindVictimBone(ray);
            const auto hitbox = hit ? hit->collider->GetComponent<PlayerHitbox>() : nullptr;
            if (!hitbox) continue;
            HitMessage message;
            message.Point = hit->point;
            message.Impulse = float(model.Impulse());
            message.Damage = model.GetDamage(*hitbox, camera.GetTransform()->Forward(), Reach);
            message.ArmorPenetration = parameters.ArmorPenetration();
            message.Bone = hitbox->Bone();
            found = {victim, message};
            break;
        }
        victim->DisableBoneHit();
        if (found) break;
    }
    return found;
}

std::vector<Vector2> KnifeHitCaster::BuildPattern(const Inventory::KnifeHitParameters& parameters) {
    std::vector<Vector2> pattern;
    for (int column = 0; column < parameters._patternColumns; column++) {
        for (int row = 0; row < parameters._patternRows; row++) {
            const Vector2 offset{float(column) / float(parameters._patternColumns - 1) - 0.5f,
                                 float(row) / float(parameters._patternRows - 1) - 0.5f};
            if (parameters._patternShape.Evaluate(std::abs(offset.x)) > std::abs(offset.y))
                pattern.push_back(offset);
        }
    }
    SortBy(pattern, [](const Vector2& offset) { return offset.Length(); });
    return pattern;
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
