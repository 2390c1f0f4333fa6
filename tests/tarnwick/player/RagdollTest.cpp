#include "engine/physics/BoxCollider.h"
#include "engine/runtime/Journal.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerAssets.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/ragdoll/RagdollController.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

/// One body for each skin, on a floor whose top is at a height of 0.
class Ragdolls : public GameTest {
  protected:
    void SetUp() override {
        const auto floor = SceneObject::CreateWith<BoxCollider>("Floor");
        floor->SetSize({60, 2, 60});
        floor->GetTransform()->SetPosition({0, -1, 0});
        bodies->Initialize({"Guard", {"g1"}}, {"Raider", {"r1"}}, 1, true);
        victim = Copy(PlayerAssets::LoadCharacterModels({"Guard", {"g1"}}).At("g1"));
    }
    void Kill(int32_t playerId, BipedMap::Bone bone = BipedMap::Bone::Neck) {
        Hit::HitData hit;
        hit.Direction = Vector3::Forward;
        hit.BoneHits.emplace_back().Bone = bone;
        bodies->Simulate({playerId, "Ct_g1", victim, {0, 0, 3}}, hit);
    }
    void Wait(float seconds) { Frame(int(seconds * 50), 0.02f); }

    const Ref<RagdollManager> bodies = RagdollManager::Instance();
    Ref<BipedMap> victim;
};

}  // namespace

TEST_F(Ragdolls, BodiesFallTheWayTheyArePushedAndVanish) {
    Kill(7);
    const auto body = bodies->FindRagdoll(7);
    ASSERT_TRUE(body);
    const Ref<Transform> head = body->BipedMap()->GetBone(BipedMap::Bone::Head);
    EXPECT_GT(head->Position().y, 1.4f) << "the body did not take the pose of the victim, who was standing";
    Wait(2);
    EXPECT_LT(head->Position().y, 0.5f);
    EXPECT_GT(head->Position().y, 0);
    EXPECT_GT(head->Position().z, 0.5f);
    Wait(1.2f);
    EXPECT_FALSE(bodies->FindRagdoll(7));
    EXPECT_EQ(body->PlayerId(), 0);
}

TEST_F(Ragdolls, BodiesVanishEvenIfAThumbWasHit) {
    Kill(7, BipedMap::Bone::RightThumb0);
    EXPECT_TRUE(bodies->FindRagdoll(7));
    Wait(3.2f);
    EXPECT_FALSE(bodies->FindRagdoll(7));
}

TEST_F(Ragdolls, NoBodiesAreCreatedDuringAMatch) {
    Kill(7);
    Kill(8);
    EXPECT_FALSE(bodies->FindRagdoll(8));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    const auto body = bodies->FindRagdoll(7);
    Kill(7);
    EXPECT_EQ(bodies->FindRagdoll(7), body) << "a player's second death did not reuse the first body";
}

TEST_F(Ragdolls, ArmsThatHeldAWeaponDrop) {
    using enum BipedMap::Bone;
    victim->GetBone(LeftUpperarm)->SetLocalRotation(Quaternion::Euler(0, 80, -40));
    victim->GetBone(RightUpperarm)->SetLocalRotation(Quaternion::Euler(0, -80, 40));
    victim->GetBone(LeftForearm)->SetLocalRotation(Quaternion::Euler(0, 50, 0));
    victim->GetBone(RightForearm)->SetLocalRotation(Quaternion::Euler(0, -50, 0));
    Kill(7);
    Wait(0.3f);
    const auto body = bodies->FindRagdoll(7)->BipedMap();
    const Vector3 way = body->GetBone(RightHand)->Position() - body->GetBone(LeftHand)->Position();
    EXPECT_LT(way.Length(), 0.13f) << "the arms were thrown to the sides";
}
