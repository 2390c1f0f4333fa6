#include "engine/physics/BodyWorld.h"

#include <btBulletDynamicsCommon.h>

#include <algorithm>

#include "engine/physics/BulletMath.h"
#include "engine/physics/ContactTracker.h"
#include "engine/physics/SurfaceBody.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

// More than the library's default of 10, so that the joints of a thrown body hold.
constexpr int SolverSteps = 20;

bool CanCollideWithAny(int layer) {
    for (int other = 0; other < Layers::Count; other++) {
        if (Layers::CanCollide(layer, other)) return true;
    }
    return false;
}

/// Decides which shapes the library tests against each other.
struct CollisionFilter : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const override {
        if (!first->m_collisionFilterGroup || !second->m_collisionFilterGroup) return false;
        const Participant &a = Of(*first), &b = Of(*second);
        return (a.body || b.body) && a.body != b.body && Layers::CanCollide(a.layer, b.layer);
    }
    static const Participant& Of(const btBroadphaseProxy& proxy) {
        const auto* object = static_cast<const btCollisionObject*>(proxy.m_clientObject);
        return *static_cast<const Participant*>(object->getUserPointer());
    }
};

template <btScalar (btCollisionObject::*Property)() const>
btScalar Mean(const btCollisionObject* a, const btCollisionObject* b) {
    return ((a->*Property)() + (b->*Property)()) / 2;
}

thread_local BodyWorld* current = nullptr;

}  // namespace

/// A collider that is not part of a body: level geometry, triggers, characters.
struct FixedBody final : Participant {
    explicit FixedBody(ColliderState& owner) : collider(owner) {}
    ColliderState& ColliderAt(int) const override { return collider; }

    ColliderState& collider;
    ColliderShape::BodyPart part;
    btCollisionObject object;
    uint32_t poseRevision = 0;  // that of the collider when this was last moved
};

struct BodyWorld::Data {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &configuration};
    CollisionFilter filter;

    std::vector<ColliderState*> changed;
    std::vector<FixedBody*> fixed;
    std::vector<BodyState*> bodies;
    std::vector<JointState*> joints;
    ContactTracker contacts;
    uint32_t lastNumber = 0;

    Data();
    void Step();

    void AddCollider(ColliderState& collider);
    void RemoveCollider(ColliderState& collider);
    void MoveFixedBodies();
    void Build(BodyState& body);
    void RemoveFromWorld(BodyState& body);
    void MoveObjects();
};

BodyWorld::Data::Data() {
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    bullet.setForceUpdateAllAabbs(false);
    bullet.getSolverInfo().m_numIterations = SolverSteps;
    bullet.setInternalTickCallback(
        [](btDynamicsWorld* world, btScalar) {
            for (BodyState* body : static_cast<Data*>(world->getWorldUserInfo())->bodies) body->StopAtWalls();
        },
        this);
    gContactAddedCallback = KeepInFront;
    gCalculateCombinedFrictionCallback = Mean<&btCollisionObject::getFriction>;
    gCalculateCombinedRestitutionCallback = Mean<&btCollisionObject::getRestitution>;
}

void BodyWorld::Data::Step() {
    // Apply what the game has changed
    ColliderTree::Current().Refresh();
    for (ColliderState* collider : std::exchange(changed, {})) {
        Guard("adding a collider", [&] { AddCollider(*collider); });
    }
    MoveFixedBodies();
    for (BodyState* body : bodies) {
        if (body->isChanged) Guard("building a body", [&] { Build(*body); });
    }
    for (JointState* joint : joints) {
        if (joint->isChanged) joint->Connect(bullet);
    }
    for (BodyState* body : bodies) body->CopyToBullet();

    // In two halves, so that fast-falling bodies sink in only half as deep before they are stopped.
    bullet.stepSimulation(Clock::PhysicsStepLength, 2, Clock::PhysicsStepLength / 2);

    // Apply the results
    for (JointState* joint : joints) {
        if (!joint->IsOverloaded()) continue;
        joint->isBroken = true;
        joint->Disconnect(bullet);
    }
    MoveObjects();
    contacts.Find(dispatcher);
    contacts.NotifyListeners();
}

// --- Colliders ---

void BodyWorld::Data::AddCollider(ColliderState& collider) {
    RemoveCollider(collider);
    collider.isListed = false;
    if (!collider.number) collider.number = ++lastNumber;
    const Ref<RigidBody> body = collider.collider.GetComponent<RigidBody>();
    const bool hasBody = body && body->IsActiveAndEnabled();
    if (hasBody && !collider.collider.IsTrigger()) {
        collider.body = body->_state.get();
        collider.body->isChanged = true;
        return;
    }
    if (!CanCollideWithAny(collider.layer)) return;

    auto made = std::make_shared<FixedBody>(collider);
    made->part = collider.shape->MakeBodyPart();
    made->layer = collider.layer;
    made->body = hasBody ? body.Get() : nullptr;
    made->isTrigger = collider.collider.IsTrigger();

    btCollisionObject& object = made->object;
    object.setCollisionShape(made->part.shape.get());
    object.setUserPointer(static_cast<Participant*>(made.get()));
    object.setCollisionFlags(
        btCollisionObject::CF_STATIC_OBJECT |
        (made->isTrigger ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0) |
        (made->part.shape->isConcave() ? btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK : 0));
    // Only a collider with a body may detect others that don't move.
    object.forceActivationState(hasBody ? DISABLE_DEACTIVATION : ISLAND_SLEEPING);
    SetMaterial(object, collider);
    fixed.push_back(made.get());
    collider.fixedBody = std::move(made);
}

void BodyWorld::Data::RemoveCollider(ColliderState& collider) {
    if (collider.body) collider.body->isChanged = true;
    collider.body = nullptr;
    if (!collider.fixedBody) return;
    std::erase(fixed, collider.fixedBody.get());
    if (collider.fixedBody->poseRevision) bullet.removeCollisionObject(&collider.fixedBody->object);
    collider.fixedBody = nullptr;
}

void BodyWorld::Data::MoveFixedBodies() {
    for (FixedBody* body : fixed) {
        const ColliderState& collider = body->collider;
        if (body->poseRevision == collider.poseRevision) continue;
        body->object.setWorldTransform(WorldPoseOf(*collider.transform, body->part.center));
        if (body->poseRevision) {
            bullet.updateSingleAabb(&body->object);
        } else {
            bullet.addCollisionObject(&body->object, -1, -1);
        }
        body->poseRevision = collider.poseRevision;
    }
}

// --- Bodies ---

void BodyWorld::Data::Build(BodyState& body) {
    RemoveFromWorld(body);
    body.Build(bullet);
}

void BodyWorld::Data::RemoveFromWorld(BodyState& body) {
    for (JointState* joint : joints) {
        if (joint->own != &body && joint->connected != &body) continue;
        joint->Disconnect(bullet);
        joint->isChanged = true;
    }
    body.RemoveFromWorld(bullet);
}

void BodyWorld::Data::MoveObjects() {
    std::vector<BodyState*> moving;
    for (BodyState* body : bodies) {
        if (!body->isInWorld || !body->IsFree()) continue;
        body->depth = 0;
        for (Ref<Transform> place = body->transform->Parent(); place; place = place->Parent()) body->depth++;
        moving.push_back(body);
    }
    // Parents first: they also move their children, which are then put into their own place.
    std::sort(moving.begin(), moving.end(),
              [](const BodyState* a, const BodyState* b) { return a->depth < b->depth; });
    std::erase_if(moving, [](BodyState* body) { return !body->CopyFromBullet(); });
    for (BodyState* body : moving) {
        body->transform->Position();  // read the pose, so that the next change is reported
        body->isMoved = false;
    }
}

// --- Called by components ---

BodyWorld::BodyWorld(World& world) : _data(std::make_unique<Data>()) {
    current = this;
    world.AddWork(World::Stage::PhysicsStep, [this] { _data->Step(); });
}
BodyWorld::~BodyWorld() {
    current = nullptr;
}

BodyWorld& BodyWorld::Current() {
    return current ? *current : World::Current().System<BodyWorld>();
}

void BodyWorld::MarkChanged(ColliderState& collider) {
    if (!std::exchange(collider.isListed, true)) _data->changed.push_back(&collider);
}

void BodyWorld::Remove(ColliderState& collider) {
    if (std::exchange(collider.isListed, false)) std::erase(_data->changed, &collider);
    _data->RemoveCollider(collider);
    _data->contacts.End(collider);
}

void BodyWorld::Add(BodyState& body) {
    body.transform = body.component.GetTransform().Get();
    body.transform->AddWatcher(&body);
    body.isChanged = true;
    _data->bodies.push_back(&body);
    for (JointState* joint : _data->joints) joint->isChanged = true;  // one of them may be waiting for it
    MarkColliders(body);
}

void BodyWorld::Remove(BodyState& body) {
    _data->RemoveFromWorld(body);
    for (JointState* joint : _data->joints) {
        if (joint->own == &body) joint->own = nullptr;
        if (joint->connected == &body) joint->connected = nullptr;
    }
    std::erase(_data->bodies, &body);
    body.transform->RemoveWatcher(&body);
    MarkColliders(body);
}

void BodyWorld::MarkColliders(const BodyState& body) {
    for (const Ref<Collider>& collider : body.component.GetComponents<Collider>()) {
        if (collider->_state->leaf) MarkChanged(*collider->_state);
    }
}

void BodyWorld::Build(BodyState& body) {
    if (body.isChanged && body.transform) _data->Build(body);
}

void BodyWorld::Add(JointState& joint) {
    joint.isChanged = true;
    _data->joints.push_back(&joint);
}

void BodyWorld::Remove(JointState& joint) {
    joint.Disconnect(_data->bullet);
    joint.own = joint.connected = nullptr;
    std::erase(_data->joints, &joint);
}

}  // namespace Engine
