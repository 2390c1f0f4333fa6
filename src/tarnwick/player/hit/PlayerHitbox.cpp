#include "tarnwick/player/hit/PlayerHitbox.h"

#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/player/hit/PlayerHitController.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(PlayerHitbox)

void PlayerHitbox::Initialize(const HitboxShape& shape, int layer) {
    _shape = shape;
    const auto object = GetObject();
    object->SetLayer(layer);
    object->SetTag(SurfaceTypes::TagOf(SurfaceType::Character));
    if (shape.shape == PlayerHitboxConfig::ShapeType::Box) {
        const auto box = object->AddComponent<BoxCollider>();
        box->SetCenter(shape.center);
        box->SetSize(shape.size);
        _collider = box;
    } else if (shape.shape == PlayerHitboxConfig::ShapeType::Capsule) {
        _collider = shape.AddCapsule(object);
    } else {
        throw ArgumentError("nobody can be hit by a " + EnumName(shape.shape));
    }
    _collider->SetTrigger(true);
    DisableCollider();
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
