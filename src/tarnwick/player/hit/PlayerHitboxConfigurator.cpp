#include "tarnwick/player/hit/PlayerHitboxConfigurator.h"

#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Player::Hit {

FIELDS(PlayerHitboxConfigurator, _bipedMap, _hitboxConfig, _previewLayer, _previewTrigger)

using ShapeType = PlayerHitboxConfig::ShapeType;

Ref<Collider> PlayerHitboxConfigurator::Apply(const Ref<SceneObject>& object, const HitboxShape& shape,
                                              int layer) {
    if (shape.shape == ShapeType::Mesh)
        throw ArgumentError("players cannot have a hitbox of the type " + EnumName(shape.shape));
    for (const Ref<Collider>& former : object->GetComponents<Collider>()) {
        former->SetEnabled(false);
        Destroy(former);
    }
    Ref<Collider> collider;
    if (shape.shape == ShapeType::Box) {
        const auto box = object->AddComponent<BoxCollider>();
        box->SetCenter(shape.center);
        box->SetSize(shape.size);
        collider = box;
    } else {
        const auto capsule = object->AddComponent<CapsuleCollider>();
        shape.ApplyTo(*capsule);
        collider = capsule;
    }
    collider->SetEnabled(false);
    collider->SetTrigger(true);
    object->SetLayer(layer);
    return collider;
}

void PlayerHitboxConfigurator::Capture(BipedMap::Bone bone) {
    const auto collider = _bipedMap->GetBone(bone)->GetComponent<Collider>();
    HitboxShape shape;
    shape.bone = bone;
    if (const auto box = collider.As<BoxCollider>()) {
        shape.center = box->Center();
        shape.size = box->Size();
    } else if (const auto capsule = collider.As<CapsuleCollider>()) {
        shape.shape = ShapeType::Capsule;
        shape.center = capsule->Center();
        shape.direction = capsule->Direction();
        shape.radius = capsule->Radius();
        shape.height = capsule->Height();
    } else {
        return Log::Of<PlayerHitboxConfigurator>().Error("there is no box or capsule on the bone " +
                                                         EnumName(bone));
    }
    _hitboxConfig->hitboxes.push_back(shape);
}

void PlayerHitboxConfigurator::ApplyAll() {
    for (const HitboxShape& shape : _hitboxConfig->hitboxes) {
        Apply(_bipedMap->GetBone(shape.bone)->GetObject(), shape, _previewLayer)->SetEnabled(true);
    }
    _hitboxConfig->trigger.ApplyTo(*_previewTrigger);
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
