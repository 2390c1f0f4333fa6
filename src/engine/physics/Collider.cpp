#include "engine/physics/Collider.h"

#include "engine/physics/BodyWorld.h"
#include "engine/physics/ColliderTree.h"
#include "engine/scene/WorldData.h"

namespace Engine {

FIELDS(PhysicsMaterial, _friction, _bounciness)
FIELDS(Collider, _isTrigger, _material)

Collider::Collider() : _state(std::make_unique<ColliderState>(*this)) {}
Collider::~Collider() = default;

void Collider::SetTrigger(bool isTrigger) {
    if (isTrigger == _isTrigger) return;
    _isTrigger = isTrigger;
    if (!_state->leaf) return;
    BodyWorld::Current().Remove(*_state);
    BodyWorld::Current().Add(*_state);
}

void Collider::SetMaterial(AssetRef<PhysicsMaterial> material) {
    _material = std::move(material);
    if (_state->leaf) BodyWorld::Current().MarkChanged(*_state);
}

void Collider::MarkChanged() {
    _state->shape = nullptr;
    if (!_state->leaf) return;
    _state->OnPoseChanged();
    BodyWorld::Current().MarkChanged(*_state);
}

Bounds Collider::WorldBounds() const {
    if (!_state->leaf || _state->isMoved) _state->UpdatePose();
    return _state->bounds;
}

void Collider::WhenEnabled() {
    ColliderTree::Current().Add(*_state);
    BodyWorld::Current().Add(*_state);
}

void Collider::WhenDisabled() {
    ColliderTree::Current().Remove(*_state);
    BodyWorld::Current().Remove(*_state);
}

void DestroyNow(const Ref<Collider>& collider) {
    WorldData& world = WorldData::Current();
    if (collider) world.DestroyComponents({collider.Get()});
}

}  // namespace Engine
