#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/hit/PlayerHitbox.h"
#include "tarnwick/player/hit/PlayerHitboxConfigurator.h"

namespace Vornhelm::Tarnwick::Player::Hit {
namespace {

using Bone = BipedMap::Bone;
using HitboxTool = PlayerTest;

TEST_F(HitboxTool, ShapesAreTakenFromCollidersAndTurnedIntoColliders) {
    Spawn();
    const auto body = players->LocalPlayer()->BipedMap();
    const auto tool = SceneObject::CreateWith<PlayerHitboxConfigurator>("Tool");
    const auto trigger = SceneObject::CreateWith<CapsuleCollider>("Trigger");
    const AssetRef<PlayerHitboxConfig> config(std::make_shared<PlayerHitboxConfig>());
    SetField(tool, "_bipedMap", body);
    SetField(tool, "_hitboxConfig", config);
    SetField(tool, "_previewTrigger", trigger);

    tool->Capture(Bone::Head);  // as the game has created them
    tool->Capture(Bone::Neck);
    const auto used = Assets::Load<PlayerHitboxConfig>("Settings/PlayerHitboxConfig");
    ASSERT_EQ(config->hitboxes.size(), 2u);
    EXPECT_EQ(config->hitboxes[0].size, used->hitboxes[0].size);
    EXPECT_EQ(config->hitboxes[1].shape, PlayerHitboxConfig::ShapeType::Capsule);
    EXPECT_EQ(config->hitboxes[1].radius, used->hitboxes[1].radius);

    config->hitboxes[0].size = {1, 2, 3};
    config->trigger.radius = 0.7f;
    tool->ApplyAll();
    Frame();
    const auto colliders = body->GetBone(Bone::Head)->GetComponents<Collider>();
    ASSERT_EQ(colliders.size(), 1u) << "the former collider was not replaced";
    EXPECT_EQ(colliders[0].As<BoxCollider>()->Size(), Vector3(1, 2, 3));
    EXPECT_TRUE(colliders[0]->IsTrigger());
    EXPECT_EQ(trigger->Radius(), 0.7f);

    Destroy(colliders[0]);
    Frame();
    tool->Capture(Bone::Head);
    EXPECT_EQ(config->hitboxes.size(), 2u);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(HitboxTool, ShotsFindBonesEvenIfTheirShapesWereMadeForAnotherLayer) {
    const auto hitbox = SceneObject::CreateWith<PlayerHitbox>("Bone");
    PlayerHitbox::HitboxShape shape;
    shape.size = Vector3::One;
    hitbox->Initialize(shape, GameLayers::Level);
    hitbox->EnableCollider();
    hitbox->GetTransform()->SetPosition({50, 0, 0});
    const auto hit = Physics::Linecast({50, 0, -5}, {50, 0, 5}, Layers::Of(GameLayers::Hitbox));
    ASSERT_TRUE(hit.has_value());
    EXPECT_EQ(hit->collider->GetObject(), hitbox->GetObject());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Player::Hit
