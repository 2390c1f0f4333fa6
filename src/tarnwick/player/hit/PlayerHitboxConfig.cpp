#include "tarnwick/player/hit/PlayerHitboxConfig.h"

#include "engine/physics/CapsuleCollider.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(PlayerHitboxConfig::HitboxShape, bone, shape, center, size, direction, radius, height)
FIELDS(PlayerHitboxConfig, hitboxes, trigger, layer)

void PlayerHitboxConfig::HitboxShape::ApplyTo(CapsuleCollider& capsule) const {
    capsule.SetCenter(center);
    capsule.SetDirection(direction);
    capsule.SetRadius(radius);
    capsule.SetHeight(height);
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
