#include "tarnwick/player/hit/KnifeHitCaster.h"

#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/runtime/Sort.h"
#include "tarnwick/core/Constants.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/hit/PlayerHitbox.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

constexpr float Step = 0.4f;   // behind the eyes, from where victims are looked for: they may stand that near
constexpr float Reach = 1.1f;  // metres
constexpr Layers::Mask HitLayers = Layers::Of(GameLayers::ShotSurface) | Layers::Of(GameLayers::Hitbox);

Ref<PlayerHitController> FindVictim(const Camera& camera, const std::vector<Vector3>& probes, float aspect) {
    const Vector3 back = -camera.GetTransform()->Forward() * Step;
    for (const Vector3& probe : probes) {
        const Ray ray = camera.ViewportPointToRay({probe.x / aspect + 0.5f, probe.y + 0.5f});
        const auto hit = Physics::Raycast(ray.origin + back, ray.direction, probe.z, HitLayers);
        if (hit && hit->collider->GetObject()->Tag() == TriggerTags::PlayerTrigger) {
            return hit->collider->GetTransform()->Parent()->GetComponent<PlayerHitController>();
        }
    }
    return nullptr;
}

}  // namespace

std::optional<KnifeHitCaster::Found> KnifeHitCaster::Cast(const Camera& camera,
                                                          const Inventory::KnifeParameters& parameters,
                                                          const DamageModel& model) {
    const Inventory::KnifeHitParameters& places = parameters.HitParameters();
    const float aspect = camera.Aspect();
    const Ref<PlayerHitController> victim = FindVictim(camera, places._targetProbes, aspect);
    if (!victim) return {};

    std::optional<Found> found;
    victim->EnableBoneHit();
    for (const Vector2& place : places._pattern) {
        const Ray ray = camera.ViewportPointToRay(
            {place.x * places._patternWidth / aspect + 0.5f, place.y * places._patternHeight + 0.5f});
        const auto hit = Physics::Raycast(ray.origin, ray.direction, Reach, HitLayers);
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
    return found;
}

std::vector<Vector2> KnifeHitCaster::BuildPattern(const Inventory::KnifeHitParameters& parameters) {
    std::vector<Vector2> pattern;
    for (int column = 0; column < parameters._patternColumns; column++) {
        for (int row = 0; row < parameters._patternRows; row++) {
            const Vector2 place{float(column) / float(parameters._patternColumns - 1) - 0.5f,
                                float(row) / float(parameters._patternRows - 1) - 0.5f};
            if (parameters._patternShape.Evaluate(std::abs(place.x)) > std::abs(place.y))
                pattern.push_back(place);
        }
    }
    SortBy(pattern, [](const Vector2& place) { return place.Length(); });
    return pattern;
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
