#include "PhysicsFixture.h"
#include "engine/physics/CharacterCapsule.h"

namespace Engine {
namespace {

class CharacterCapsuleTest : public PhysicsTest {
  protected:
    CharacterCapsuleTest() {
        Layers::SetCanCollide(11, 0, true);
        Put("Player", {}, 11);
        capsule = SceneObject::Find("Player")->AddComponent<CharacterCapsule>();
        capsule->SetRadius(0.3f);
        capsule->SetHeight(1.8f);
        capsule->SetCenter({0, 0.9f, 0});
        capsule->SetSlopeLimit(50);
        capsule->SetStepHeight(0.35f);
    }

    Vector3 Feet() const { return capsule->GetTransform()->Position(); }
    void Place(const Vector3& feet) { capsule->GetTransform()->SetPosition(feet); }

    /// Walks like a character: without ground, it falls faster and faster.
    void Walk(const Vector3& velocity, float seconds, float rate = 60) {
        const float time = 1 / rate;
        for (int i = 0; i < int(seconds * rate); i++) {
            Frame(1, time);
            const float fall = std::min(capsule->Velocity().y, 0.f) - 10 * time;
            capsule->Move((velocity + Vector3{0, fall, 0}) * time);
            wasAlwaysGrounded = wasAlwaysGrounded && capsule->IsGrounded();
        }
    }

    /// Adds a ramp that rises along z, starting at the origin.
    static void PutRamp(float degrees) {
        const Ref<BoxCollider> ramp = PutBox({}, {6, 1, 20});
        ramp->SetCenter({0, -0.5f, 10});
        ramp->GetTransform()->SetEulerAngles({-degrees, 0, 0});
    }

    Ref<CharacterCapsule> capsule;
    bool wasAlwaysGrounded = true;
};

TEST_F(CharacterCapsuleTest, StandsFirmlyAtEveryFrameRate) {
    PutFloor({0, 0, 0}, 100);
    for (const float rate : {20.f, 60.f, 240.f, 1000.f}) {
        SCOPED_TRACE(rate);
        Place({3.3f, 0.5f, -20.2f});
        Walk({}, 1, rate);
        EXPECT_TRUE(capsule->IsGrounded());
        wasAlwaysGrounded = true;
        Walk({}, 1, rate);
        EXPECT_TRUE(wasAlwaysGrounded);
        ExpectNear(Feet(), {3.3f, 0, -20.2f}, 0.002f);
        Walk({3, 0, 2}, 1, rate);
        EXPECT_TRUE(wasAlwaysGrounded);
        ExpectNear(capsule->Velocity(), {3, 0, 2}, 0.05f);
    }
    capsule->Move({0, 0.1f, 0});
    EXPECT_FALSE(capsule->IsGrounded());
}

TEST_F(CharacterCapsuleTest, SlidesAlongWalls) {
    PutFloor({0, 0, 0}, 100);
    // The seams of a wall that consists of several pieces must not stop anyone.
    for (int i = 0; i < 12; i++) PutBox({1.5f, 1, float(i)}, {1, 3, 1});
    Walk({4, 0, 4}, 2);
    EXPECT_NEAR(Feet().x, 0.7f, 0.01f);
    EXPECT_NEAR(Feet().z, 8, 0.1f);
    EXPECT_TRUE(wasAlwaysGrounded);
    // It stops in a corner.
    PutBox({0, 1, 11}, {10, 3, 1});
    Walk({4, 0, 4}, 1);
    ExpectNear(Feet(), {0.7f, 0, 10.2f}, 0.02f);
}

TEST_F(CharacterCapsuleTest, ClimbsStepsUpToItsLimit) {
    PutFloor({0, 0, 0}, 100);
    struct Case {
        float height;
        bool climbs;
    };
    for (const auto& [height, climbs] :
         {Case{0.1f, true}, {0.25f, true}, {0.33f, true}, {0.4f, false}, {1, false}}) {
        for (const float rate : {30.f, 60.f, 240.f}) {
            SCOPED_TRACE(testing::Message() << height << " at " << rate);
            const Ref<BoxCollider> step = PutBox({0, height / 2, 3}, {4, height, 2});
            Place({0, 0, 1});
            Walk({0, 0, 3}, 0.7f, rate);
            EXPECT_NEAR(Feet().y, climbs ? height : 0, 0.01f);
            EXPECT_NEAR(Feet().z, climbs ? 3.1f : 1.7f, 0.15f);
            // Under a low ceiling, there is no room to stand on the step.
            const Ref<BoxCollider> ceiling = PutBox({0, 2.79f + height / 2, 3}, {4, 2, 2});
            Place({0, 0, 1});
            Walk({0, 0, 3}, 0.7f, rate);
            EXPECT_LT(Feet().z, 2);
            Destroy(ceiling->GetObject());
            Destroy(step->GetObject());
            Frame();
        }
    }
}

TEST_F(CharacterCapsuleTest, ClimbsStairs) {
    PutFloor({0, 0, 0}, 100);
    for (int i = 0; i < 10; i++)
        PutBox({0, 0.1f * float(i + 1), 2 + 0.3f * float(i)}, {2, 0.2f * float(i + 1), 0.3f});
    PutBox({0, 1, 6.85f}, {2, 2, 4});
    Walk({0, 0, 4}, 1.3f);
    EXPECT_NEAR(Feet().y, 2, 0.01f);
    EXPECT_NEAR(Feet().z, 5.2f, 0.3f);
}

TEST_F(CharacterCapsuleTest, ClimbsSlopesUpToItsLimit) {
    struct Case {
        float degrees;
        bool climbs;
    };
    for (const auto& [degrees, climbs] : {Case{20, true}, {45, true}, {55, false}, {75, false}}) {
        SCOPED_TRACE(degrees);
        PutFloor({0, 0, 0}, 100);
        PutRamp(degrees);
        Place({0, 0, -1});
        Walk({0, 0, 3}, 1);
        if (climbs) {
            EXPECT_GT(Feet().y, 0.7f);
            // It does not slide down while it stands there.
            Walk({}, 0.2f);
            const Vector3 place = Feet();
            wasAlwaysGrounded = true;
            Walk({}, 2);
            EXPECT_TRUE(wasAlwaysGrounded);
            ExpectNear(Feet(), place, 0.01f);
        } else {
            EXPECT_LT(Feet().y, 0.1f);
            // It slides down when it is dropped there.
            Place({0, 7, 1.5f});
            Walk({}, 3);
            EXPECT_LT(Feet().y, 0.1f);
        }
        for (const auto& collider : SceneObject::FindAllAnywhere<Collider>()) {
            if (collider != capsule) Destroy(collider->GetObject());
        }
        Frame();
    }
}

TEST_F(CharacterCapsuleTest, NeverPassesThroughFloorsOrCeilings) {
    PutFloor({0, 0, 0}, 20);
    Place({2, 90, 2});
    Frame(1, 0.02f);
    capsule->Move({0, -95, 0});
    ExpectNear(Feet(), {2, 0, 2}, 0.01f);
    EXPECT_TRUE(capsule->IsGrounded());

    PutBox({2, 3, 2}, {4, 1, 4});
    capsule->Move({0, 5, 0});
    ExpectNear(Feet(), {2, 0.7f, 2}, 0.01f);
}

TEST_F(CharacterCapsuleTest, IsNeitherThrownNorCaughtByALowRoof) {
    PutFloor({0, 0, 0}, 100);
    PutBox({0, 0.43f, 1.2f}, {1, 0.86f, 1});  // a crate in a tent
    PutBox({0, 2.72f, 1.25f}, {5, 0.05f, 2.6f})->GetTransform()->SetEulerAngles({-10, 0, 0});
    for (float start = -2; start < -0.6f; start += 0.1f) {
        SCOPED_TRACE(testing::Message() << "jumped from " << start);
        Place({0, 0, start});
        float rise = 5.6f;
        do {
            const float before = Feet().z;
            capsule->Move(Vector3{0, rise, 5} / 60);
            EXPECT_LT(Feet().z - before, 0.25f);
            rise -= 16 / 60.0f;
        } while (!capsule->IsGrounded());
        Walk({0, 0, 5}, 0.5f);
        EXPECT_TRUE(Feet().y < 0.01f || Feet().y > 0.85f) << "it is stuck at " << Feet().y;
    }
}

TEST_F(CharacterCapsuleTest, CanMoveVeryFarAtOnce) {
    capsule->Move({1e12f, 0, 0});
    EXPECT_GT(Feet().x, 9e11f);
}

TEST_F(CharacterCapsuleTest, CanLeaveAColliderInWhichItStarts) {
    PutFloor({0, 0, 0}, 100);
    PutBox({0, 1, 0}, {3, 4, 3});
    Walk({3, 0, 0}, 1);
    EXPECT_GT(Feet().x, 2);
    // From now on, the collider is a wall.
    Walk({-3, 0, 0}, 1);
    EXPECT_NEAR(Feet().x, 1.8f, 0.02f);
}

TEST_F(CharacterCapsuleTest, PassesThroughTriggersOtherLayersAndWhatItCarries) {
    PutFloor({0, 0, 0}, 100);
    PutBox({0, 1, 2}, {2, 2, 1})->SetTrigger(true);
    PutBox({0, 1, 4}, {2, 2, 1}, 14);
    const Ref<BoxCollider> carried = PutBox({0, 1, 0.5f}, {1, 1, 0.1f});
    carried->GetTransform()->SetParent(capsule->GetTransform());
    Walk({0, 0, 5}, 1);
    EXPECT_NEAR(Feet().z, 5, 0.2f);
}

TEST_F(CharacterCapsuleTest, CanBeHitByCasts) {
    Place({0, 0, 5});
    const auto hit = Physics::Raycast({0, 1.7f, 0}, Vector3::Forward, 10);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->collider, capsule);
    capsule->SetHeight(1.2f);
    capsule->SetCenter({0, 0.6f, 0});
    EXPECT_FALSE(Physics::Raycast({0, 1.7f, 0}, Vector3::Forward, 10));
    ExpectNear(capsule->WorldBounds().Size(), {0.6f, 1.2f, 0.6f});
}

}  // namespace
}  // namespace Engine
