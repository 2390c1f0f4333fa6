#include "engine/physics/BodyState.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

#include "engine/physics/BulletMath.h"
#include "engine/physics/JointState.h"
#include "engine/runtime/Journal.h"

namespace Engine {

void SetMaterial(btCollisionObject& object, const ColliderState& collider) {
    static const auto& usual = *new PhysicsMaterial;
    const auto& material = collider.collider.Material();
    object.setFriction((material ? *material : usual).Friction());
    object.setRestitution((material ? *material : usual).Bounciness());
}

// --- Building ---

BodyState::Parts BodyState::FindParts() {
    Parts found;
    for (const Ref<Collider>& collider : component.GetComponents<Collider>()) {
        if (collider->IsTrigger()) continue;
        ColliderState& state = *collider->_state;
        if (!state.shape || !state.leaf) state.UpdatePose();
        ColliderShape::BodyPart part = state.shape->MakeBodyPart();
        if (part.shape->isConcave() && IsFree()) {
            Journal::Error("the body of '" + component.Name() +
                           "' moves: its mesh collider has to be convex");
            continue;
        }
        found.emplace_back(&state, std::move(part));
    }
    return found;
}

std::shared_ptr<btCollisionShape> BodyState::Combine(const Parts& all, bool withDisabled) const {
    const auto isIn = [&](const auto& part) { return part.first->leaf || withDisabled; };
    const auto count = std::count_if(all.begin(), all.end(), isIn);
    if (count == 0) return std::make_shared<btEmptyShape>();
    const auto first = std::find_if(all.begin(), all.end(), isIn);
    if (count == 1 && (first->second.center - center).Length() < 0.0001f) return first->second.shape;

    // The library's compound does not own its parts; this keeps them alive.
    struct Compound {
        btCompoundShape shape;
        std::vector<std::shared_ptr<btCollisionShape>> parts;
    };
    const auto compound = std::make_shared<Compound>();
    for (const auto& part : all) {
        if (!isIn(part)) continue;
        const btTransform pose(btQuaternion::getIdentity(), ToBullet(part.second.center - center));
        compound->shape.addChildShape(pose, part.second.shape.get());
        compound->parts.push_back(part.second.shape);
    }
    return {compound, &compound->shape};
}

void BodyState::Build(btDiscreteDynamicsWorld& world) {
    isChanged = false;
    isMoved = true;
    isPushed = true;

    const Parts all = FindParts();
    // The centre of mass includes disabled colliders, so that disabling one does not move it.
    float volume = 0;
    Vector3 sum;
    for (const auto& [collider, part] : all) {
        const float weight = std::max(part.volume, 1e-9f);
        volume += weight;
        sum += part.center * weight;
    }
    center = volume > 0 ? sum / volume : Vector3();
    shape = Combine(all, false);
    parts.clear();
    for (const auto& [collider, part] : all) {
        if (collider->leaf) parts.push_back(collider);
    }

    if (!rigid) rigid = std::make_shared<btRigidBody>(0.f, nullptr, shape.get());
    rigid->setCollisionShape(shape.get());
    rigid->setUserPointer(static_cast<Participant*>(this));
    SetMass(all);
    rigid->setDamping(1 - std::exp(-component._drag), 1 - std::exp(-component._angularDrag));
    // Low enough that a slow pendulum does not fall asleep in the air.
    rigid->setSleepingThresholds(0.1f, 0.2f);
    if (!parts.empty()) SetMaterial(*rigid, *parts[0]);

    const bool canTouch = component._detectsCollisions && !parts.empty();
    layer = component.GetObject()->Layer();
    if (!IsFree() && !canTouch) return;  // a kinematic body that touches nothing needs no simulation
    rigid->setCollisionFlags((IsFree() ? 0 : btCollisionObject::CF_KINEMATIC_OBJECT) |
                             (canTouch ? 0 : btCollisionObject::CF_NO_CONTACT_RESPONSE));
    rigid->setFlags(rigid->getFlags() | BT_DISABLE_WORLD_GRAVITY);
    rigid->setGravity(component._usesGravity ? ToBullet(Physics::Gravity) : btVector3(0, 0, 0));
    rigid->setWorldTransform(WorldPoseOf(*transform, center));
    world.addRigidBody(rigid.get(), canTouch ? -1 : 0, canTouch ? -1 : 0);
    isInWorld = true;
}

void BodyState::SetMass(const Parts& all) {
    btVector3 natural(0.1f, 0.1f, 0.1f);  // without colliders: a sphere with a radius of half a metre
    natural *= component._mass;
    if (!all.empty()) Combine(all, true)->calculateLocalInertia(component._mass, natural);
    inertia = component._inertia.value_or(FromBullet(natural));

    if (IsFree()) {
        rigid->setMassProps(std::max(component._mass, 0.0001f), ToBullet(inertia));
        rigid->setCollisionFlags(0);
        rigid->forceActivationState(ACTIVE_TAG);
    } else {
        rigid->setMassProps(0, {0, 0, 0});
        rigid->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
        rigid->forceActivationState(DISABLE_DEACTIVATION);
        rigid->setIslandTag(-1);
    }
}

void BodyState::RemoveFromWorld(btDiscreteDynamicsWorld& world) {
    if (isInWorld) world.removeRigidBody(rigid.get());
    isInWorld = false;
}

// --- Steps ---

void BodyState::CopyToBullet() {
    if (!rigid) return;
    if (isMoved) {
        const btTransform pose = WorldPoseOf(*transform, center);
        rigid->setWorldTransform(pose);
        lastCenter = FromBullet(pose.getOrigin());
        rigid->updateInertiaTensor();
        if (IsFree()) {
            rigid->setInterpolationWorldTransform(pose);
            rigid->activate(true);
        }
        isMoved = false;
    }
    if (!IsFree()) return;
    if (isPushed) {
        rigid->activate(true);
        rigid->setLinearVelocity(ToBullet(component._velocity));
        rigid->setAngularVelocity(ToBullet(component._angularVelocity));
        rigid->applyCentralForce(ToBullet(std::exchange(component._force, {})));
        rigid->applyTorque(ToBullet(std::exchange(component._torque, {})));
        isPushed = false;
    }
    velocityBefore = component._velocity;
}

void BodyState::StopAtWalls() {
    if (!isInWorld || !IsFree() || !component._isContinuous || !rigid->isActive()) return;
    const Vector3 from = std::exchange(lastCenter, FromBullet(rigid->getWorldTransform().getOrigin()));
    const PreciseVector movement = PreciseVector(lastCenter) - from;
    const double length = movement.Length();
    if (length == 0) return;

    // Stop slightly before the wall, because the next cast would miss a wall that it starts on. A path at a
    // shallow angle comes that close long before it hits the wall, so the cast looks ahead.
    constexpr double ahead = 1, room = 0.001;
    const CastRay ray(from, movement * (1 / length));
    CastHit wall{length + ahead, {}};
    const Vector3 farthest = (ray.start + ray.direction * wall.distance).Rounded();
    const auto isWall = [&](const ColliderState& other) {
        const bool standsStill = other.fixedBody || (other.body && !other.body->IsFree());
        return standsStill && !other.collider.IsTrigger() && Layers::CanCollide(layer, other.layer);
    };
    ColliderTree::Current().VisitNear(Bounds{from, {}}.Including(farthest), [&](const ColliderState& other) {
        if (isWall(other)) other.shape->Cast(ray, wall);
    });
    const double approach = -PreciseVector::Dot(ray.direction, wall.normal);
    if (approach <= 0) return;  // there is no wall
    const double free = wall.distance - room * wall.normal.Length() / approach;
    if (free >= length) return;
    // Move back along its own path, which is free, and not along the wall's normal, where another wall may
    // be.
    lastCenter = (ray.start + ray.direction * std::max(free, 0.0)).Rounded();
    rigid->setCenterOfMassTransform(btTransform(rigid->getWorldTransform().getBasis(), ToBullet(lastCenter)));
}

bool BodyState::CopyFromBullet() {
    const bool isAwake = rigid->isActive();
    component._velocity = isAwake ? FromBullet(rigid->getLinearVelocity()) : Vector3();
    component._angularVelocity = isAwake ? FromBullet(rigid->getAngularVelocity()) : Vector3();
    if (!isAwake && !isMoved) return false;
    if (joint) joint->Project();
    const Quaternion rotation = FromBullet(rigid->getWorldTransform().getRotation());
    transform->SetRotation(rotation);
    transform->SetPosition(FromBullet(rigid->getWorldTransform().getOrigin()) - rotation * center);
    return true;
}

}  // namespace Engine
