#include "PhysicsFixture.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

class CharacterJointTest : public PhysicsTest {
  protected:
    void Step(int count = 1) { Frame(count, Clock::PhysicsStepLength * 1.0001f); }

    /// Creates a fixed trunk, and a limb that extends one metre down from the origin.
    CharacterJointTest() {
        trunk = Put("Trunk", {0, 1, 0}, 17)->AddComponent<RigidBody>();
        trunk->SetKinematic(true);
        const Ref<SceneObject> object = Put("Limb", {}, 17);
        const Ref<CapsuleCollider> capsule = object->AddComponent<CapsuleCollider>();
        capsule->SetCenter({0, -0.5f, 0});
        capsule->SetRadius(0.1f);
        limb = object->AddComponent<RigidBody>();
        limb->SetUsesGravity(false);
        limb->SetAngularDrag(1);
        settings.lowTwist.limit = -20;
        settings.highTwist.limit = 60;
        settings.swing1.limit = 30;
        settings.swing2.limit = 10;
    }
    void Join() {
        joint = limb->GetObject()->AddComponent<CharacterJoint>();
        joint->SetSettings(settings);
        joint->SetConnectedBody(trunk);
    }
    /// Turns the limb about the axis until it stops, and returns the angle in degrees.
    float TurnAsFarAsItGoes(const Vector3& axis) {
        limb->GetTransform()->SetPosition({});
        limb->GetTransform()->SetRotation({});
        limb->SetVelocity({});
        limb->SetAngularVelocity({});
        for (int i = 0; i < 150; i++) {
            limb->AddTorque(axis * 0.5f);
            Step();
        }
        ExpectNear(limb->GetTransform()->Position(), {}, 0.02f);
        return Quaternion::Angle({}, limb->GetTransform()->Rotation());
    }

    Ref<RigidBody> trunk, limb;
    Ref<CharacterJoint> joint;
    JointSettings settings;
};

TEST_F(CharacterJointTest, KeepsTwistAndSwingsWithinTheirLimits) {
    Join();
    EXPECT_NEAR(TurnAsFarAsItGoes(Vector3::Right), 60, 4);
    EXPECT_NEAR(TurnAsFarAsItGoes(Vector3::Left), 20, 4);
    EXPECT_NEAR(TurnAsFarAsItGoes(Vector3::Up), 30, 4);
    EXPECT_NEAR(TurnAsFarAsItGoes(Vector3::Down), 30, 4);
    EXPECT_NEAR(TurnAsFarAsItGoes(Vector3::Forward), 10, 4);
}

TEST_F(CharacterJointTest, RestsInThePoseInWhichItWasConnected) {
    trunk->GetTransform()->SetEulerAngles({0, 90, 0});
    Join();
    // The whole figure is rotated before it is simulated: the joint rotates with it.
    trunk->GetTransform()->SetEulerAngles({0, 180, 0});
    limb->GetTransform()->SetEulerAngles({0, 90, 0});
    Step(30);
    EXPECT_NEAR(Quaternion::Angle(Quaternion::Euler(0, 90, 0), limb->GetTransform()->Rotation()), 0, 1);
}

TEST_F(CharacterJointTest, HoldsAHangingLimb) {
    settings.highTwist.limit = 179;
    settings.lowTwist.limit = -179;
    Join();
    limb->SetUsesGravity(true);
    limb->SetDrag(1);
    limb->GetTransform()->SetEulerAngles({-90, 0, 0});  // stretched forward
    Step(300);
    ExpectNear(limb->GetTransform()->Position(), {}, 0.02f);
    ExpectNear(limb->GetTransform()->Up(), Vector3::Up, 0.15f);
}

TEST_F(CharacterJointTest, BreaksUnderTooMuchLoad) {
    settings.breakForce = 50;
    Join();
    limb->AddForce({0, -30, 0});
    Step(5);
    EXPECT_FALSE(joint->IsBroken());
    limb->AddForce({0, -200, 0});
    Step(5);
    EXPECT_TRUE(joint->IsBroken());
    limb->SetVelocity({0, -1, 0});
    Step(50);
    EXPECT_LT(limb->GetTransform()->Position().y, -0.9f);
}

// While a ragdoll waits in its pool, its bodies are kinematic and their colliders are disabled.
TEST_F(CharacterJointTest, HoldsBodiesThatAreReleasedLater) {
    Join();
    for (int round = 0; round < 3; round++) {
        for (const auto& body : {trunk, limb}) {
            body->SetVelocity({});
            body->SetKinematic(true);
            body->SetDetectsCollisions(false);
        }
        limb->GetComponent<Collider>()->SetEnabled(false);
        Step(5);
        trunk->GetTransform()->SetPosition({0, 1, 0});
        limb->GetTransform()->SetPosition({});
        limb->GetComponent<Collider>()->SetEnabled(true);
        for (const auto& body : {trunk, limb}) {
            body->SetKinematic(false);
            body->SetDetectsCollisions(true);
        }
        trunk->SetUsesGravity(false);
        limb->AddImpulse({0, 0, 3});
        Step(50);
        EXPECT_GT(limb->GetTransform()->Position().z, 0.3f);
        EXPECT_NEAR(Vector3::Distance(limb->GetTransform()->Position(),
                                      trunk->GetTransform()->PointToWorld({0, -1, 0})),
                    0, 0.03f);
    }
    // A joint ends with the body to which it is attached.
    Destroy(trunk->GetObject());
    Step(3);
    const float height = limb->GetTransform()->Position().y;
    limb->SetVelocity({0, -1, 0});
    Step(100);
    EXPECT_LT(limb->GetTransform()->Position().y, height - 1);
}

}  // namespace
}  // namespace Engine
