#include "tarnwick/player/hit/PlayerHitbox.h"

#include "tarnwick/core/GameLayers.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/player/hit/PlayerHitboxConfigurator.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(PlayerHitbox)

void PlayerHitbox::Initialize(const HitboxShape& shape, int layer) {
    _shape = shape;
    _collider = PlayerHitboxConfigurator::Apply(GetObject(), shape, layer);
    GetObject()->SetLayer(GameLayers::Hitbox);  // the only layer on which shots find players
    GetObject()->SetTag(SurfaceTypes::TagOf(SurfaceType::Character));
}

Vector3 PlayerHitbox::Center() const {
    return _collider->WorldBounds().center;
}
void PlayerHitbox::EnableCollider() {
    _collider->SetEnabled(true);
}
void PlayerHitbox::DisableCollider() {
    _collider->SetEnabled(false);
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
