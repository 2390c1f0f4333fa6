#include "tarnwick/player/hit/PlayerHitboxConfig.h"

#include "engine/physics/CapsuleCollider.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(PlayerHitboxConfig::HitboxShape, bone, shape, center, size, direction, radius, height)
FIELDS(PlayerHitboxConfig, hitboxes, trigger, layer)

Ref<CapsuleCollider> PlayerHitboxConfig::HitboxShape::AddCapsule(const Ref<SceneObject>& object) const {
    const auto capsule = object->AddComponent<CapsuleCollider>();
    capsule->SetCenter(center);
    capsule->SetDirection(direction);
    capsule->SetRadius(radius);
    capsule->SetHeight(height);
    return capsule;
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
