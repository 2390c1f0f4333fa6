#include "engine/physics/BodyWorld.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <BulletDynamics/ConstraintSolver/btGeneric6DofSpring2Constraint.h>
#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <map>

#include "engine/physics/PhysicsListeners.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

// Surfaces this near count as touching: the library keeps resting bodies a little apart, or lets them sink
// in.
constexpr float TouchDistance = 0.005f;
// More than the library's own 10, so that the joints of a thrown body hold.
constexpr int SolverSteps = 20;

btVector3 ToBullet(const Vector3& v) {
    return {v.x, v.y, v.z};
}
btQuaternion ToBullet(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}
Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
Quaternion FromBullet(const btQuaternion& q) {
    return {q.x(), q.y(), q.z(), q.w()};
}

const PhysicsMaterial& MaterialOf(const ColliderState& collider) {
    static const auto& usual = *new PhysicsMaterial;
    const auto& material = collider.collider.Material();
    return material ? *material : usual;
}
void SetMaterial(btCollisionObject& object, const ColliderState& collider) {
    object.setFriction(MaterialOf(collider).Friction());
    object.setRestitution(MaterialOf(collider).Bounciness());
}

bool MeetsAny(int layer) {
    for (int other = 0; other < Layers::Count; other++) {
        if (Layers::Meet(layer, other)) return true;
    }
    return false;
}

/// Which shapes the library looks at together.
struct MeetingFilter : btOverlapFilterCallback {
    bool needBroadphaseCollision(btBroadphaseProxy* first, btBroadphaseProxy* second) const override {
        const Participant& a = Of(first);
        const Participant& b = Of(second);
        return first->m_collisionFilterGroup && second->m_collisionFilterGroup && (a.body || b.body) &&
               a.body != b.body && Layers::Meet(a.layer, b.layer);
    }
    static const Participant& Of(const btBroadphaseProxy* proxy) {
        const auto* object = static_cast<const btCollisionObject*>(proxy->m_clientObject);
        return *static_cast<const Participant*>(object->getUserPointer());
    }
};

/// The library pushes bodies out of a triangle on either side. A body that has sunk in by more than half
/// would be pushed out behind a floor and stay there: this sends it back to the front.
bool KeepInFront(btManifoldPoint& contact, const btCollisionObjectWrapper* first, int, int,
                 const btCollisionObjectWrapper* second, int, int) {
    const auto isTriangle = [](const btCollisionObjectWrapper* object) {
        return object->getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE;
    };
    const bool isFirst = isTriangle(first);
    const btCollisionObjectWrapper& surface = isFirst ? *first : *second;
    const btCollisionObjectWrapper& body = isFirst ? *second : *first;
    if (!isTriangle(&surface) || !body.getCollisionShape()->isConvex()) return false;

    const auto& triangle = static_cast<const btTriangleShape&>(*surface.getCollisionShape());
    btVector3 normal;
    triangle.calcNormal(normal);
    normal = surface.getWorldTransform().getBasis() * normal;
    const btVector3 towardsBody = isFirst ? -contact.m_normalWorldOnB : contact.m_normalWorldOnB;
    if (towardsBody.dot(normal) >= 0) return false;

    const btVector3 corner = surface.getWorldTransform() * triangle.getVertexPtr(0);
    const auto& shape = static_cast<const btConvexShape&>(*body.getCollisionShape());
    const btTransform& place = body.getWorldTransform();
    const auto farthest = [&](const btVector3& direction) {
        return place * shape.localGetSupportingVertex(direction * place.getBasis());
    };
    if ((farthest(normal) - corner).dot(normal) <= 0) {  // all of it is behind: the surface does not exist
        contact.setDistance(BT_LARGE_FLOAT);
        return true;
    }
    const btVector3 deepest = farthest(-normal);
    const btScalar distance = (deepest - corner).dot(normal);
    const btVector3 onSurface = deepest - normal * distance;
    contact.m_normalWorldOnB = isFirst ? -normal : normal;
    contact.m_positionWorldOnA = isFirst ? onSurface : deepest;
    contact.m_positionWorldOnB = isFirst ? deepest : onSurface;
    contact.m_localPointA =
        first->getCollisionObject()->getWorldTransform().invXform(contact.m_positionWorldOnA);
    contact.m_localPointB =
        second->getCollisionObject()->getWorldTransform().invXform(contact.m_positionWorldOnB);
    contact.setDistance(distance);
    return true;
}

thread_local BodyWorld* current = nullptr;

}  // namespace

/// A collider that no body carries along: level geometry, triggers, characters.
struct FixedBody final : Participant {
    explicit FixedBody(ColliderState& owner) : collider(owner) {}
    ColliderState& ColliderAt(int) const override { return collider; }

    ColliderState& collider;
    ColliderShape::BodyPart part;
    btCollisionObject object;
    uint32_t placeCount = 0;
};

/// Two colliders that touch, or a trigger and what is in it.
struct Touch {
    ColliderState* first;
    ColliderState* second;
    bool isTrigger;
    uint32_t step = 0;         // in which it was last seen
    bool isAnnounced = false;  // listeners know of it
    Vector3 relativeVelocity = {};
    std::vector<Vector3> points = {};
};
using TouchKey = std::pair<uint32_t, uint32_t>;

struct BodyWorld::Data {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &configuration};
    MeetingFilter filter;

    std::vector<ColliderState*> changed;
    std::vector<FixedBody*> fixed;
    std::vector<BodyState*> bodies;
    std::vector<JointState*> joints;
    std::map<TouchKey, Touch> touches;
    uint32_t step = 0;
    uint32_t lastNumber = 0;

    Data();

    // --- Before a step: what the game has changed ---
    void Take(ColliderState& collider);
    void Drop(ColliderState& collider);
    void MoveFixed();
    void Build(BodyState& body);
    void TakeOut(BodyState& body);
    void Connect(JointState& joint);
    void Disconnect(JointState& joint);
    void PushBodies();

    // --- After it ---
    void BreakJoints();
    void Project(JointState& joint);
    void MoveObjects();
    void FindTouches();
    void Announce();

    void Step();
};

BodyWorld::Data::Data() {
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    bullet.setForceUpdateAllAabbs(false);
    bullet.getSolverInfo().m_numIterations = SolverSteps;
    gContactAddedCallback = KeepInFront;
    gCalculateCombinedFrictionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return (a->getFriction() + b->getFriction()) / 2;
    };
    gCalculateCombinedRestitutionCallback = [](const btCollisionObject* a, const btCollisionObject* b) {
        return (a->getRestitution() + b->getRestitution()) / 2;
    };
}

void BodyWorld::Data::Step() {
    ColliderTree::Current().Refresh();
    for (ColliderState* collider : std::exchange(changed, {})) {
        Guard("a collider", [&] { Take(*collider); });
    }
    MoveFixed();
    for (BodyState* body : bodies) {
        if (body->isChanged) Build(*body);
    }
    for (JointState* joint : joints) {
        if (joint->isChanged) Connect(*joint);
    }
    PushBodies();

    // In two halves: what falls fast sinks in half as deep before it is stopped.
    bullet.stepSimulation(Clock::PhysicsStepLength, 2, Clock::PhysicsStepLength / 2);
    step++;

    BreakJoints();
    MoveObjects();
    FindTouches();
    Announce();
}

// --- Colliders without a body ---

void BodyWorld::Data::Take(ColliderState& collider) {
    Drop(collider);
    collider.isListed = false;
    if (!collider.number) collider.number = ++lastNumber;
    const Ref<RigidBody> body = collider.collider.GetComponent<RigidBody>();
    const bool hasBody = body && body->IsActiveAndEnabled();
    if (hasBody && !collider.collider.IsTrigger()) {
        collider.body = body->_state.get();
        collider.body->isChanged = true;
        return;
    }
    if (!MeetsAny(collider.layer)) return;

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
    // Only what has a body may find others that stand still.
    object.forceActivationState(hasBody ? DISABLE_DEACTIVATION : ISLAND_SLEEPING);
    SetMaterial(object, collider);
    fixed.push_back(made.get());
    collider.fixedBody = std::move(made);
}

void BodyWorld::Data::Drop(ColliderState& collider) {
    if (collider.body) collider.body->isChanged = true;
    collider.body = nullptr;
    if (!collider.fixedBody) return;
    std::erase(fixed, collider.fixedBody.get());
    if (collider.fixedBody->placeCount) bullet.removeCollisionObject(&collider.fixedBody->object);
    collider.fixedBody = nullptr;
}

void BodyWorld::Data::MoveFixed() {
    for (FixedBody* body : fixed) {
        ColliderState& collider = body->collider;
        if (body->placeCount == collider.placeCount) continue;
        const Vector3 position = collider.transform->Position();
        const Quaternion rotation = collider.transform->Rotation();
        body->object.setWorldTransform(
            btTransform(ToBullet(rotation), ToBullet(position + rotation * body->part.center)));
        if (!body->placeCount) {
            bullet.addCollisionObject(&body->object, -1, -1);
        } else {
            bullet.updateSingleAabb(&body->object);
        }
        body->placeCount = collider.placeCount;
    }
}

// --- Bodies ---

void BodyWorld::Data::TakeOut(BodyState& body) {
    for (JointState* joint : joints) {
        if (joint->own != &body && joint->connected != &body) continue;
        Disconnect(*joint);
        joint->isChanged = true;
    }
    if (body.isInWorld) bullet.removeRigidBody(body.rigid.get());
    body.isInWorld = false;
}

void BodyWorld::Data::Build(BodyState& body) {
    TakeOut(body);
    const RigidBody& component = body.component;
    const bool isDynamic = !component._isKinematic;

    // The centre of mass is that of all its colliders: it stays when some are switched off.
    std::vector<std::pair<ColliderState*, ColliderShape::BodyPart>> parts;
    float volume = 0;
    Vector3 center;
    for (const Ref<Collider>& collider : component.GetComponents<Collider>()) {
        if (collider->IsTrigger()) continue;
        ColliderState& state = *collider->_state;
        if (!state.shape || !state.leaf) state.Place();
        ColliderShape::BodyPart part = state.shape->MakeBodyPart();
        if (part.shape->isConcave() && isDynamic) {
            Journal::Error("the body of '" + component.Name() +
                           "' moves: its mesh collider has to be convex");
            continue;
        }
        const float weight = std::max(part.volume, 1e-9f);
        volume += weight;
        center += part.center * weight;
        parts.emplace_back(&state, std::move(part));
    }
    body.center = volume > 0 ? center / volume : Vector3();

    const auto combine = [&](bool onlyEnabled) -> std::shared_ptr<btCollisionShape> {
        const auto isIn = [&](const auto& part) { return part.first->leaf || !onlyEnabled; };
        const auto count = std::count_if(parts.begin(), parts.end(), isIn);
        if (count == 0) return std::make_shared<btEmptyShape>();
        const auto first = std::find_if(parts.begin(), parts.end(), isIn);
        if (count == 1 && (first->second.center - body.center).Length() < 0.0001f) return first->second.shape;
        // The compound does not own its parts; this keeps them with it.
        struct Compound {
            btCompoundShape shape;
            std::vector<std::shared_ptr<btCollisionShape>> parts;
        };
        const auto compound = std::make_shared<Compound>();
        for (const auto& part : parts) {
            if (!isIn(part)) continue;
            const btTransform place(btQuaternion::getIdentity(), ToBullet(part.second.center - body.center));
            compound->shape.addChildShape(place, part.second.shape.get());
            compound->parts.push_back(part.second.shape);
        }
        return {compound, &compound->shape};
    };
    body.shape = combine(true);
    body.parts.clear();
    for (const auto& [state, part] : parts) {
        if (state->leaf) body.parts.push_back(state);
    }

    const float mass = isDynamic ? std::max(component._mass, 0.0001f) : 0;
    btVector3 inertia(0.1f, 0.1f, 0.1f);  // without colliders: a ball with half a metre of radius
    inertia *= component._mass;
    if (!parts.empty()) combine(false)->calculateLocalInertia(component._mass, inertia);
    body.inertia = component._inertia.value_or(FromBullet(inertia));

    if (!body.rigid) body.rigid = std::make_shared<btRigidBody>(0.f, nullptr, body.shape.get());
    btRigidBody& rigid = *body.rigid;
    rigid.setCollisionShape(body.shape.get());
    rigid.setUserPointer(static_cast<Participant*>(&body));
    rigid.setMassProps(mass, ToBullet(isDynamic ? body.inertia : Vector3()));
    rigid.setCollisionFlags(isDynamic ? 0 : btCollisionObject::CF_KINEMATIC_OBJECT);
    rigid.forceActivationState(isDynamic ? ACTIVE_TAG : DISABLE_DEACTIVATION);
    if (!isDynamic) rigid.setIslandTag(-1);
    // Low enough that a slow pendulum does not fall asleep in the air.
    rigid.setSleepingThresholds(0.1f, 0.2f);
    rigid.setDamping(1 - std::exp(-component._drag), 1 - std::exp(-component._angularDrag));
    if (!body.parts.empty()) SetMaterial(rigid, *body.parts[0]);

    float size = 0;
    if (component._isContinuous && !body.parts.empty()) {
        btVector3 min, max;
        body.shape->getAabb(btTransform::getIdentity(), min, max);
        const btVector3 extents = (max - min) / 2;
        size = extents[extents.minAxis()];
    }
    rigid.setCcdMotionThreshold(size);
    rigid.setCcdSweptSphereRadius(size / 2);

    const bool canTouch = component._detectsCollisions && !body.parts.empty();
    body.layer = component.GetObject()->Layer();
    body.isChanged = false;
    body.isMoved = true;
    body.isPushed = true;
    // One that neither moves nor touches costs nothing.
    if (!isDynamic && !canTouch) return;
    if (!canTouch)
        rigid.setCollisionFlags(rigid.getCollisionFlags() | btCollisionObject::CF_NO_CONTACT_RESPONSE);
    rigid.setFlags(rigid.getFlags() | BT_DISABLE_WORLD_GRAVITY);
    rigid.setGravity(component._usesGravity ? ToBullet(Physics::Gravity) : btVector3(0, 0, 0));
    const Vector3 position = body.transform->Position();
    const Quaternion rotation = body.transform->Rotation();
    rigid.setWorldTransform(btTransform(ToBullet(rotation), ToBullet(position + rotation * body.center)));
    bullet.addRigidBody(&rigid, canTouch ? -1 : 0, canTouch ? -1 : 0);
    body.isInWorld = true;
}

void BodyWorld::Data::PushBodies() {
    for (BodyState* body : bodies) {
        if (!body->rigid) continue;
        RigidBody& component = body->component;
        btRigidBody& rigid = *body->rigid;
        if (body->isMoved) {
            const Vector3 position = body->transform->Position();
            const Quaternion rotation = body->transform->Rotation();
            const btTransform place(ToBullet(rotation), ToBullet(position + rotation * body->center));
            rigid.setWorldTransform(place);
            rigid.updateInertiaTensor();
            if (!component._isKinematic) {
                rigid.setInterpolationWorldTransform(place);
                rigid.activate(true);
            }
            body->isMoved = false;
        }
        if (component._isKinematic) continue;
        if (body->isPushed) {
            rigid.activate(true);
            rigid.setLinearVelocity(ToBullet(component._velocity));
            rigid.setAngularVelocity(ToBullet(component._angularVelocity));
            rigid.applyCentralForce(ToBullet(std::exchange(component._force, {})));
            rigid.applyTorque(ToBullet(std::exchange(component._torque, {})));
            body->isPushed = false;
        }
        body->velocityBefore = component._velocity;
    }
}

void BodyWorld::Data::MoveObjects() {
    std::vector<BodyState*> moving;
    for (BodyState* body : bodies) {
        if (!body->isInWorld || body->component._isKinematic) continue;
        body->depth = 0;
        for (Ref<Transform> place = body->transform->Parent(); place; place = place->Parent()) body->depth++;
        moving.push_back(body);
    }
    // Parents first: they take along what hangs below them, and that is then put into its own place.
    std::sort(moving.begin(), moving.end(),
              [](const BodyState* a, const BodyState* b) { return a->depth < b->depth; });
    std::vector<BodyState*> moved;
    for (BodyState* body : moving) {
        btRigidBody& rigid = *body->rigid;
        body->component._velocity = rigid.isActive() ? FromBullet(rigid.getLinearVelocity()) : Vector3();
        body->component._angularVelocity =
            rigid.isActive() ? FromBullet(rigid.getAngularVelocity()) : Vector3();
        if (!rigid.isActive() && !body->isMoved) continue;
        if (body->joint) Project(*body->joint);
        const Quaternion rotation = FromBullet(rigid.getWorldTransform().getRotation());
        body->transform->SetRotation(rotation);
        body->transform->SetPosition(FromBullet(rigid.getWorldTransform().getOrigin()) -
                                     rotation * body->center);
        moved.push_back(body);
    }
    for (BodyState* body : moved) {
        body->transform->Position();  // the next change is somebody else's
        body->isMoved = false;
    }
}

// --- Joints ---

namespace {

btMatrix3x3 BasisOf(const JointSettings& settings) {
    const auto usable = [](const Vector3& v, const Vector3& otherwise) {
        return v.LengthSquared() > 1e-6f ? v.Normalized() : otherwise;
    };
    const Vector3 x = usable(settings.axis, Vector3::Right);
    // A swing axis along the twist axis says nothing: then any square one does.
    const Vector3 any = std::abs(x.y) < 0.9f ? Vector3::Up : Vector3::Forward;
    const Vector3 y =
        usable(Vector3::ProjectOnPlane(settings.swingAxis, x), Vector3::ProjectOnPlane(any, x).Normalized());
    const Vector3 z = Vector3::Cross(x, y);
    return {x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z};
}

}  // namespace

void BodyWorld::Data::Connect(JointState& joint) {
    Disconnect(joint);
    joint.isChanged = false;
    const CharacterJoint& component = joint.component;
    const JointSettings& settings = component._settings;
    const auto stateOf = [](const Ref<RigidBody>& body) {
        return body && body->_state->rigid && body->IsActiveAndEnabled() ? body->_state.get() : nullptr;
    };
    joint.own = stateOf(component.GetComponent<RigidBody>());
    joint.connected = stateOf(component._connectedBody);
    if (joint.isBroken || !joint.own || (!joint.connected && !joint.hangsInWorld)) return;
    const auto isFree = [](const BodyState* body) { return body && !body->component._isKinematic; };
    if (!isFree(joint.own) && !isFree(joint.connected)) return;

    const Vector3 scale = joint.own->transform->WorldScale();
    const Vector3 anchor = Vector3::Scale(settings.anchor, scale);
    const btTransform ownFrame(BasisOf(settings), ToBullet(anchor - joint.own->center));
    Vector3 connectedAnchor = joint.restPosition + joint.restRotation * anchor;
    if (!settings.findsConnectedAnchor) {
        connectedAnchor = joint.connected ? Vector3::Scale(settings.connectedAnchor,
                                                           joint.connected->transform->WorldScale())
                                          : settings.connectedAnchor;
    }
    const btTransform connectedFrame(
        btMatrix3x3(ToBullet(joint.restRotation)) * ownFrame.getBasis(),
        ToBullet(connectedAnchor - (joint.connected ? joint.connected->center : Vector3())));

    btRigidBody& fixedBody = btTypedConstraint::getFixedBody();
    auto constraint = std::make_shared<btGeneric6DofSpring2Constraint>(
        joint.connected ? *joint.connected->rigid : fixedBody, *joint.own->rigid, connectedFrame, ownFrame);
    constraint->setLinearLowerLimit({0, 0, 0});
    constraint->setLinearUpperLimit({0, 0, 0});
    const auto setLimit = [&](int axis, float low, float high, const JointSettings::Spring& spring,
                              float bounciness) {
        const bool isLimited = high - low < 360;
        constraint->setLimit(axis, isLimited ? low * DegreesToRadians : 1,
                             isLimited ? high * DegreesToRadians : -1);
        constraint->setBounce(axis, bounciness);
        if (spring.spring <= 0) return;
        const float pull = Clock::PhysicsStepLength * spring.spring;
        constraint->setParam(BT_CONSTRAINT_STOP_ERP, pull / (pull + spring.damper), axis);
        constraint->setParam(BT_CONSTRAINT_STOP_CFM, 1 / (pull + spring.damper), axis);
    };
    // The library counts turns the other way round.
    setLimit(3, -settings.highTwist.limit, -settings.lowTwist.limit, settings.twistSpring,
             settings.highTwist.bounciness);
    setLimit(4, -settings.swing1.limit, settings.swing1.limit, settings.swingSpring,
             settings.swing1.bounciness);
    setLimit(5, -settings.swing2.limit, settings.swing2.limit, settings.swingSpring,
             settings.swing2.bounciness);

    joint.feedback = std::make_shared<btJointFeedback>();
    constraint->setJointFeedback(joint.feedback.get());
    bullet.addConstraint(constraint.get(), !settings.connectedBodiesCollide);
    joint.constraint = std::move(constraint);
    joint.own->joint = &joint;
}

void BodyWorld::Data::Disconnect(JointState& joint) {
    if (joint.constraint) {
        bullet.removeConstraint(joint.constraint.get());
        joint.own->rigid->activate(true);
        if (joint.connected) joint.connected->rigid->activate(true);
    }
    if (joint.own && joint.own->joint == &joint) joint.own->joint = nullptr;
    joint.constraint = nullptr;
}

void BodyWorld::Data::BreakJoints() {
    for (JointState* joint : joints) {
        if (!joint->constraint) continue;
        const JointSettings& settings = joint->component._settings;
        const btJointFeedback& load = *joint->feedback;
        if (load.m_appliedForceBodyB.length() <= settings.breakForce &&
            load.m_appliedTorqueBodyB.length() <= settings.breakTorque) {
            continue;
        }
        joint->isBroken = true;
        Disconnect(*joint);
    }
}

void BodyWorld::Data::Project(JointState& joint) {
    const JointSettings& settings = joint.component._settings;
    if (!settings.isProjected || !joint.constraint) return;
    const auto& constraint = static_cast<const btGeneric6DofSpring2Constraint&>(*joint.constraint);
    const btTransform connectedPlace =
        joint.connected ? joint.connected->rigid->getWorldTransform() : btTransform::getIdentity();
    btTransform place = joint.own->rigid->getWorldTransform();
    const btVector3 gap = connectedPlace * constraint.getFrameOffsetA().getOrigin() -
                          place * constraint.getFrameOffsetB().getOrigin();
    if (gap.length() <= settings.projectionDistance) return;
    place.setOrigin(place.getOrigin() + gap);
    joint.own->rigid->setWorldTransform(place);
    joint.own->rigid->setInterpolationWorldTransform(place);
}

// --- Notices ---

void BodyWorld::Data::FindTouches() {
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        const auto& a = *static_cast<const Participant*>(manifold.getBody0()->getUserPointer());
        const auto& b = *static_cast<const Participant*>(manifold.getBody1()->getUserPointer());
        for (int j = 0; j < manifold.getNumContacts(); j++) {
            const btManifoldPoint& point = manifold.getContactPoint(j);
            ColliderState* first = &a.ColliderAt(point.m_index0);
            ColliderState* second = &b.ColliderAt(point.m_index1);
            const bool isSwapped = first->number > second->number;
            if (isSwapped) std::swap(first, second);
            const auto [place, isNew] = touches.try_emplace({first->number, second->number},
                                                            Touch{first, second, a.isTrigger || b.isTrigger});
            Touch& touch = place->second;
            if (isNew) {
                // Bodies that only come near each other do not touch yet.
                if (point.getDistance() > (touch.isTrigger ? 0 : TouchDistance)) {
                    touches.erase(place);
                    continue;
                }
                first->touchCount++;
                second->touchCount++;
                const auto velocity = [](const Participant& participant) {
                    if (!participant.body) return Vector3();
                    const auto* body = dynamic_cast<const BodyState*>(&participant);
                    return body ? body->velocityBefore : participant.body->Velocity();
                };
                touch.relativeVelocity = (velocity(a) - velocity(b)) * (isSwapped ? -1.f : 1.f);
            }
            touch.step = step;
            if (!touch.isAnnounced && !touch.isTrigger) {
                touch.points.push_back(FromBullet(point.getPositionWorldOnB()));
            }
        }
    }
}

namespace {

template <class Listener>
void Tell(const ColliderState& collider, const char* what, const std::function<void(Listener&)>& tell) {
    if (!collider.collider.IsLive()) return;
    for (const Ref<Listener>& listener : collider.collider.GetComponents<Listener>()) {
        if (listener) Guard(what, [&] { tell(*listener); });
    }
}

using TriggerNotice = void (TriggerListener::*)(const Ref<Collider>&);
void TellBoth(const Touch& touch, const char* what, TriggerNotice notice) {
    // Listeners may destroy what touches.
    const Ref<Collider> first = &touch.first->collider, second = &touch.second->collider;
    const ColliderState &a = *touch.first, &b = *touch.second;
    Tell<TriggerListener>(a, what, [&](TriggerListener& listener) { (listener.*notice)(second); });
    if (second) Tell<TriggerListener>(b, what, [&](TriggerListener& listener) { (listener.*notice)(first); });
}

}  // namespace

void BodyWorld::Data::Announce() {
    // Every notice may change the list, so each looks for its place again.
    std::vector<TouchKey> keys;
    for (const auto& [key, touch] : touches) keys.push_back(key);
    for (const TouchKey& key : keys) {
        const auto place = touches.find(key);
        if (place == touches.end()) continue;
        Touch& touch = place->second;
        if (touch.step != step) {
            const Touch ended = touch;
            touches.erase(place);
            ended.first->touchCount--;
            ended.second->touchCount--;
            if (ended.isTrigger) TellBoth(ended, "OnTriggerLeft", &TriggerListener::OnTriggerLeft);
            continue;
        }
        const bool isNew = !std::exchange(touch.isAnnounced, true);
        const Touch now = touch;
        if (now.isTrigger) {
            if (isNew) TellBoth(now, "OnTriggerEntered", &TriggerListener::OnTriggerEntered);
            if (touches.contains(key)) TellBoth(now, "OnTriggerStays", &TriggerListener::OnTriggerStays);
        } else if (isNew) {
            touch.points.clear();
            const Ref<Collider> first = &now.first->collider, second = &now.second->collider;
            const Contact contact{first, second, now.relativeVelocity, now.points};
            const Contact mirrored{second, first, -now.relativeVelocity, now.points};
            Tell<ContactListener>(*now.first, "OnContactBegan",
                                  [&](ContactListener& listener) { listener.OnContactBegan(contact); });
            if (!second) continue;
            Tell<ContactListener>(*now.second, "OnContactBegan",
                                  [&](ContactListener& listener) { listener.OnContactBegan(mirrored); });
        }
    }
}

// --- What components call ---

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
    if (std::exchange(collider.isListed, true)) return;
    _data->changed.push_back(&collider);
}

void BodyWorld::Remove(ColliderState& collider) {
    if (std::exchange(collider.isListed, false)) std::erase(_data->changed, &collider);
    // What lay on it may fall now.
    std::vector<Touch> ended;
    for (auto place = _data->touches.begin(); collider.touchCount > 0 && place != _data->touches.end();) {
        const Touch& touch = place->second;
        if (touch.first != &collider && touch.second != &collider) {
            ++place;
            continue;
        }
        touch.first->touchCount--;
        touch.second->touchCount--;
        const ColliderState& other = touch.first == &collider ? *touch.second : *touch.first;
        if (other.body && other.body->rigid) other.body->rigid->activate(true);
        if (touch.isTrigger && touch.isAnnounced) ended.push_back(touch);
        place = _data->touches.erase(place);
    }
    _data->Drop(collider);
    for (const Touch& touch : ended) TellBoth(touch, "OnTriggerLeft", &TriggerListener::OnTriggerLeft);
}

void BodyWorld::Add(BodyState& body) {
    body.transform = body.component.GetTransform().Get();
    body.transform->AddWatcher(&body);
    body.isChanged = true;
    _data->bodies.push_back(&body);
    for (JointState* joint : _data->joints) joint->isChanged = true;
    for (const Ref<Collider>& collider : body.component.GetComponents<Collider>()) {
        if (collider->_state->leaf) MarkChanged(*collider->_state);
    }
}

void BodyWorld::Remove(BodyState& body) {
    _data->TakeOut(body);
    for (JointState* joint : _data->joints) {
        if (joint->own == &body) joint->own = nullptr;
        if (joint->connected == &body) joint->connected = nullptr;
    }
    std::erase(_data->bodies, &body);
    body.transform->RemoveWatcher(&body);
    for (const Ref<Collider>& collider : body.component.GetComponents<Collider>()) {
        if (collider->_state->leaf) MarkChanged(*collider->_state);
    }
}

void BodyWorld::Add(JointState& joint) {
    joint.isChanged = true;
    _data->joints.push_back(&joint);
}

void BodyWorld::Remove(JointState& joint) {
    _data->Disconnect(joint);
    joint.own = joint.connected = nullptr;
    std::erase(_data->joints, &joint);
}

void BodyWorld::Build(BodyState& body) {
    if (body.isChanged && body.transform) _data->Build(body);
}

}  // namespace Engine
