#include "PhysicsFixture.h"
#include "engine/math/Random.h"
#include "engine/physics/PhysicsListeners.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

class Recorder : public Component, public ContactListener, public TriggerListener {
    REFLECTED(Recorder, Component)

  public:
    void OnContactBegan(const Contact& contact) override {
        notes.push_back("touch " + contact.other->Name());
        contacts.push_back(contact);
    }
    void OnTriggerEntered(const Ref<Collider>& other) override {
        notes.push_back("in " + other->Name());
        if (onEntered) onEntered();
    }
    void OnTriggerStays(const Ref<Collider>&) override { stays++; }
    void OnTriggerLeft(const Ref<Collider>& other) override { notes.push_back("out " + other->Name()); }

    std::vector<std::string> TakeEvents() { return std::exchange(notes, {}); }

    std::vector<std::string> notes;
    std::vector<Contact> contacts;
    int stays = 0;
    std::function<void()> onEntered;
};
FIELDS(Recorder)

using Notes = std::vector<std::string>;

class BodyTest : public PhysicsTest {
  protected:
    /// Runs frames that contain one physics step each.
    void Step(int count = 1) { Frame(count, Clock::PhysicsStepLength * 1.0001f); }

    static Ref<RigidBody> PutBody(std::string name, const Vector3& position, int layer = 0) {
        const Ref<SceneObject> object = Put(std::move(name), position, layer);
        object->AddComponent<BoxCollider>();
        return object->AddComponent<RigidBody>();
    }
    /// Adds a box that detects what is in it, and does not fall.
    static Ref<Recorder> PutSensor(std::string name, const Vector3& position, int layer, bool hasBody) {
        const Ref<SceneObject> object = Put(std::move(name), position, layer);
        object->AddComponent<BoxCollider>()->SetTrigger(true);
        if (hasBody) {
            const Ref<RigidBody> body = object->AddComponent<RigidBody>();
            body->SetMass(0);
            body->SetUsesGravity(false);
            body->SetKinematic(true);
        }
        return object->AddComponent<Recorder>();
    }
};

TEST_F(BodyTest, FallsOntoSurfacesAndReportsTheImpact) {
    const Ref<MeshCollider> mesh = PutFloor({0, 0, 0}, 20);
    PutBox({30, -0.5f, 0}, {10, 1, 10});
    for (const float x : {0.f, 30.f}) {
        const Ref<RigidBody> body = PutBody("Drop", {x, 5.5f, 0.3f});
        const Ref<Recorder> recorder = body->GetObject()->AddComponent<Recorder>();
        Step(150);
        ExpectNear(body->GetTransform()->Position(), {x, 0.5f, 0.3f}, 0.03f);
        EXPECT_LT(body->Velocity().Length(), 0.05f);
        ASSERT_EQ(recorder->contacts.size(), 1u);
        const Contact& contact = recorder->contacts[0];
        EXPECT_EQ(contact.own->GetObject(), body->GetObject());
        // The speed after a fall of 5 m: the square root of 2 g h.
        ExpectNear(contact.relativeVelocity, {0, -9.9f, 0}, 0.4f);
        ASSERT_FALSE(contact.points.empty());
        EXPECT_NEAR(contact.points[0].y, 0, 0.1f);
    }
    // What rests on a collider falls when the collider is disabled.
    const Ref<RigidBody> resting = SceneObject::Find("Drop")->GetComponent<RigidBody>();
    Step(200);
    mesh->SetEnabled(false);
    Step(20);
    EXPECT_LT(resting->GetTransform()->Position().y, 0.2f);
}

TEST_F(BodyTest, LandsOnlyOnLayersThatCollideWithItsOwn) {
    PutFloor({0, 0, 0}, 20);
    const Ref<RigidBody> ghost = PutBody("Ghost", {0, 1, 0}, 15), solid = PutBody("Solid", {3, 1, 0}, 10);
    Layers::SetCanCollide(0, 10, true);
    Step(100);
    EXPECT_LT(ghost->GetTransform()->Position().y, -5);
    EXPECT_GT(solid->GetTransform()->Position().y, 0.4f);
    // A new layer takes effect immediately.
    solid->GetObject()->SetLayer(15);
    solid->SetVelocity({});
    Step(30);
    EXPECT_LT(solid->GetTransform()->Position().y, 0);
}

TEST_F(BodyTest, TriggersDetectEachOtherIfOneHasABody) {
    Layers::SetCanCollide(20, 21, true);
    const Ref<Recorder> zone = PutSensor("Zone", {0, 0, 0}, 20, false);
    PutSensor("Other zone", {0, 0, 0}, 20, false);
    const Ref<Recorder> visitor = PutSensor("Visitor", {5, 0, 0}, 21, true);
    Step(3);
    EXPECT_EQ(zone->TakeEvents(), Notes{});

    visitor->GetTransform()->SetPosition({0.8f, 0, 0});
    Step(10);
    EXPECT_EQ(zone->TakeEvents(), Notes{"in Visitor"});
    EXPECT_EQ(zone->stays, 10);
    EXPECT_EQ(visitor->TakeEvents(), (Notes{"in Zone", "in Other zone"}));

    visitor->GetTransform()->SetPosition({1.2f, 0, 0});
    Step(2);
    EXPECT_EQ(zone->TakeEvents(), Notes{"out Visitor"});
    EXPECT_EQ(zone->stays, 10);
}

// Otherwise, the sound of a zone would play for ever after a player has disappeared in it.
TEST_F(BodyTest, CollidersThatDisappearLeaveTheirTriggers) {
    Layers::SetCanCollide(20, 21, true);
    const Ref<Recorder> zone = PutSensor("Zone", {}, 20, false);
    const std::vector<std::function<void(const Ref<Recorder>&)>> ends = {
        [](const auto& visitor) { visitor->template GetComponent<Collider>()->SetEnabled(false); },
        [](const auto& visitor) { visitor->GetObject()->SetActive(false); },
        [](const auto& visitor) { Destroy(visitor->GetObject()); },
        [](const auto& visitor) { DestroyNow(visitor->template GetComponent<Collider>()); },
        [](const auto& visitor) { visitor->GetObject()->SetLayer(5); },
    };
    for (const auto& end : ends) {
        const Ref<Recorder> visitor = PutSensor("Visitor", {}, 21, true);
        Step();
        EXPECT_EQ(zone->TakeEvents(), Notes{"in Visitor"});
        end(visitor);
        Step(2);
        EXPECT_EQ(zone->TakeEvents(), Notes{"out Visitor"});
    }
    const Ref<Recorder> visitor = PutSensor("Visitor", {}, 21, true);
    Step();
    visitor->TakeEvents();
    zone->GetObject()->SetActive(false);
    EXPECT_EQ(visitor->TakeEvents(), Notes{"out Zone"});
}

TEST_F(BodyTest, CollidersCanBecomeTriggersAndBack) {
    const Ref<BoxCollider> floor = PutBox({0, -0.5f, 0}, {20, 1, 20});
    const Ref<RigidBody> body = PutBody("Body", {0, 0.5f, 0});
    const Ref<Recorder> recorder = body->GetObject()->AddComponent<Recorder>();
    Step(5);
    EXPECT_EQ(recorder->TakeEvents(), Notes{"touch Box"});
    floor->SetTrigger(true);
    Step(5);
    EXPECT_EQ(recorder->TakeEvents(), Notes{"in Box"});
    EXPECT_LT(body->GetTransform()->Position().y, 0.48f);
    floor->SetTrigger(false);
    Step(1);
    EXPECT_EQ(recorder->TakeEvents(), (Notes{"out Box", "touch Box"}));
}

TEST_F(BodyTest, ListenersMayDestroyTheCollidersThatTheyAreNotifiedOf) {
    Layers::SetCanCollide(20, 21, true);
    const Ref<Recorder> zone = PutSensor("Zone", {}, 20, false), visitor = PutSensor("Visitor", {}, 21, true);
    visitor->onEntered = zone->onEntered = [=] { DestroyNow(visitor->GetComponent<Collider>()); };
    Step(3);
    EXPECT_EQ(zone->notes.size() % 2, 0u) << "an entry has no exit";
}

// The sensor below a player's feet must ignore that player, or nobody would ever fall.
TEST_F(BodyTest, SensorsDetectLargeSurfacesButNotTheirOwnPlayer) {
    Layers::SetCanCollide(9, 0, true);
    PutFloor({0, 0, 0}, 200);
    const Ref<SceneObject> player = Put("Player", {0, 3, 0}, 11);
    player->AddComponent<CapsuleCollider>();
    const Ref<Recorder> sensor = PutSensor("Sensor", {0, 3, 0}, 9, true);
    sensor->GetTransform()->SetParent(player->GetTransform());
    Step(2);
    EXPECT_EQ(sensor->TakeEvents(), Notes{});
    player->GetTransform()->SetPosition({40, 0.4f, 33});
    Step(5);
    EXPECT_EQ(sensor->TakeEvents(), Notes{"in Floor"});
    EXPECT_EQ(sensor->stays, 5);
}

TEST_F(BodyTest, ForcesMatchTheirUnits) {
    const Ref<RigidBody> body = PutBody("Body", {});
    body->SetMass(2);
    body->SetUsesGravity(false);
    body->SetAngularDrag(0);
    body->AddImpulse({4, 0, 0});
    EXPECT_EQ(body->Velocity(), (Vector3{2, 0, 0}));
    body->AddForce({0, 100, 0});
    body->AddAngularVelocity({0, 3, 0});
    Step();
    ExpectNear(body->Velocity(), {2, 1, 0});  // 100 N for 0.02 s on 2 kg
    Step(49);
    ExpectNear(body->Velocity(), {2, 1, 0}, 0.001f);
    ExpectNear(body->GetTransform()->Position(), {2, 1, 0}, 0.01f);
    // A positive rotation about y turns right.
    ExpectNear(body->AngularVelocity(), {0, 3, 0}, 0.001f);
    EXPECT_NEAR(body->GetTransform()->EulerAngles().y, 3 * RadiansToDegrees, 1);

    const float inertia = body->InertiaTensor().y;
    EXPECT_NEAR(inertia, 2.f / 6, 0.02f);  // that of a cube
    body->SetAngularVelocity({});
    body->AddTorque({0, 10, 0});
    Step();
    EXPECT_NEAR(body->AngularVelocity().y, 10 * Clock::PhysicsStepLength / inertia, 0.01f);

    body->SetInertiaTensor({});
    body->SetAngularVelocity({});
    body->AddTorque({0, 10, 0});
    Step();
    ExpectNear(body->AngularVelocity(), {});

    body->SetDrag(1);
    body->SetVelocity({1, 0, 0});
    Step(50);
    EXPECT_NEAR(body->Velocity().x, std::exp(-1.f), 0.01f);
}

TEST_F(BodyTest, MaterialsMakeBodiesSlideAndBounce) {
    struct Case {
        float friction, bounciness;
        Vector3 velocity;
        float minX, maxX, minHeight;
    };
    for (const auto& [friction, bounciness, velocity, minX, maxX, minHeight] :
         {Case{0, 0, {2, 0, 0}, 1.9f, 2.1f, 0.4f},
          {1, 0, {2, 0, 0}, 0, 0.5f, 0.4f},
          {1, 1, {0, -4, 0}, -0.1f, 0.1f, 1}}) {
        const auto material = MakeAsset<PhysicsMaterial>(friction, bounciness);
        const Ref<BoxCollider> floor = PutBox({0, -0.5f, 0}, {20, 1, 20});
        floor->SetMaterial(material);
        const Ref<RigidBody> body = PutBody("Body", {0, 0.51f, 0});
        body->GetComponent<Collider>()->SetMaterial(material);
        body->SetVelocity(velocity);
        float highest = 0;
        for (int i = 0; i < 50; i++) {
            Step();
            highest = std::max(highest, body->GetTransform()->Position().y);
        }
        EXPECT_GE(body->GetTransform()->Position().x, minX);
        EXPECT_LE(body->GetTransform()->Position().x, maxX);
        EXPECT_GT(highest, minHeight);
        Destroy(floor->GetObject());
        Destroy(body->GetObject());
        Frame();
    }
}

TEST_F(BodyTest, KinematicBodiesStayInPlaceAndKeepTheirVelocityForLater) {
    const Ref<RigidBody> body = PutBody("Body", {0, 5, 0});
    body->SetKinematic(true);
    Step(10);
    ExpectNear(body->GetTransform()->Position(), {0, 5, 0});
    body->SetVelocity({1, 0, 0});
    body->SetKinematic(false);
    Step(50);
    EXPECT_NEAR(body->GetTransform()->Position().x, 1, 0.05f);
    EXPECT_NEAR(body->GetTransform()->Position().y, 0, 0.2f);
    // When it is moved elsewhere, it continues from there.
    body->GetTransform()->SetPosition({7, 7, 7});
    Step();
    EXPECT_NEAR(body->GetTransform()->Position().x, 7.02f, 0.01f);
}

TEST_F(BodyTest, BodiesWithAMovingParentKeepTheirOwnPositions) {
    const Ref<RigidBody> parent = PutBody("Parent", {0, 0, 0}), child = PutBody("Child", {5, 0, 0});
    child->GetTransform()->SetParent(parent->GetTransform());
    const Ref<SceneObject> carried = SceneObject::Create("Carried", parent->GetTransform());
    child->SetUsesGravity(false);
    Step(20);
    EXPECT_LT(parent->GetTransform()->Position().y, -0.5f);
    ExpectNear(child->GetTransform()->Position(), {5, 0, 0});
    ExpectNear(carried->GetTransform()->Position(), parent->GetTransform()->Position());
}

TEST_F(BodyTest, ContinuousBodiesDoNotPassThroughWalls) {
    PutBox({0, 0, 10}, {10, 10, 0.1f});
    for (const bool isConvexMesh : {false, true}) {
        const Ref<SceneObject> object = Put("Bullet", {0, 0, 0});
        object->GetTransform()->SetLocalScale({0.1f, 0.1f, 0.3f});
        if (isConvexMesh) {
            const Ref<MeshCollider> mesh = object->AddComponent<MeshCollider>();
            SetCube(mesh);
            mesh->SetConvex(true);
        } else {
            object->AddComponent<BoxCollider>();
        }
        const Ref<RigidBody> body = object->AddComponent<RigidBody>();
        body->SetContinuous(true);
        body->SetVelocity({0, 0, 60});
        Step(30);
        EXPECT_LT(object->GetTransform()->Position().z, 10) << isConvexMesh;
    }
}

// In one step, weapons fly further than they are thick, and floors have no thickness at all.
TEST_F(BodyTest, ThinBodiesThrownOntoSurfacesStayInFront) {
    Layers::SetCanCollide(0, 10, true);
    PutFloor({0, 0, 0}, 80);
    Random random(4);
    std::vector<Ref<RigidBody>> thrown;
    for (const Vector3& size : {Vector3{0.031f, 0.155f, 0.203f},
                                {0.022f, 0.278f, 0.058f},
                                {0.045f, 0.28f, 0.819f},
                                {0.106f, 0.229f, 1.12f}}) {
        for (int i = 0; i < 40; i++) {
            const auto angle = [&] { return random.Float(0, 360); };
            thrown.push_back(PutBody("Weapon", {random.Float(-9, 9), 1.3f, random.Float(-9, 9)}, 10));
            thrown.back()->GetComponent<BoxCollider>()->SetSize(size);
            thrown.back()->SetContinuous(true);
            thrown.back()->GetTransform()->SetRotation(Quaternion::Euler(angle(), angle(), angle()));
            thrown.back()->AddForce(Quaternion::Euler(random.Float(-30, 80), angle(), 0) * Vector3::Forward *
                                    250);
        }
    }
    Step(120);
    for (const Ref<RigidBody>& body : thrown) {
        const float height = body->GetTransform()->Position().y;
        EXPECT_GT(height, 0) << body->GetComponent<BoxCollider>()->Size();
        EXPECT_LT(height, 0.6f) << "a weapon does not lie on the ground";
    }
}

TEST_F(BodyTest, BodiesAreAtRestWhenTheyAreEnabledAgain) {
    const Ref<RigidBody> body = PutBody("Body", {});
    body->SetVelocity({3, 0, 0});
    body->SetAngularVelocity({0, 2, 0});
    Step(5);
    body->AddForce({0, 900, 0});
    body->GetObject()->SetActive(false);
    Step();
    body->GetObject()->SetActive(true);
    Step();
    ExpectNear(body->Velocity(), Physics::Gravity * Clock::PhysicsStepLength, 0.001f);
    ExpectNear(body->AngularVelocity(), {});
}

TEST_F(BodyTest, BoxesMatchTheVisibleMeshUntilASizeIsSet) {
    const Ref<SceneObject> object = Put("Weapon", {0, 1, 0});
    object->AddComponent<MeshFilter>()->SetMesh(
        MakeMesh({{0, 0, -0.2f}, {0.1f, 0, 0.4f}, {0, 0.3f, 0}}, {0, 1, 2}));
    const Ref<BoxCollider> box = object->AddComponent<BoxCollider>();
    ExpectNear(box->Size(), {0.1f, 0.3f, 0.6f});
    ExpectNear(box->WorldBounds().center, {0.05f, 1.15f, 0.1f});
    box->SetSize({1, 2, 3});
    ExpectNear(box->Center(), {0.05f, 0.15f, 0.1f});
    ExpectNear(box->WorldBounds().Size(), {1, 2, 3});
    ExpectNear(Put("Empty", {})->AddComponent<BoxCollider>()->Size(), {1, 1, 1});
}

}  // namespace
}  // namespace Engine
