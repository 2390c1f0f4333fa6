#include "tarnwick/core/GameLayers.h"

#include "GameFixture.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/PhysicsListeners.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Layers.h"

namespace Vornhelm::Tarnwick {
namespace {

using namespace Engine;

class GroundSensor : public Component, public TriggerListener {
    REFLECTED(GroundSensor, Component)

  public:
    void OnTriggerStays(const Ref<Collider>&) override { stays++; }
    int stays = 0;
};
FIELDS(GroundSensor)

// If the sensor detected another layer, or casts hit layers that are not solid, a player could hang in the
// air forever.
TEST_F(GameTest, OnlyTheLevelIsGround) {
    const Ref<SceneObject> player = SceneObject::Create("Player");
    player->SetLayer(GameLayers::Player);
    player->AddComponent<CharacterCapsule>();
    const Ref<SceneObject> object = SceneObject::Create("Sensor", player->GetTransform());
    object->SetLayer(GameLayers::ContactSensor);
    object->AddComponent<BoxCollider>()->SetTrigger(true);
    object->AddComponent<RigidBody>()->SetKinematic(true);
    const Ref<GroundSensor> sensor = object->AddComponent<GroundSensor>();

    const Ref<SceneObject> thing = SceneObject::Create("Thing");
    thing->AddComponent<BoxCollider>();
    for (int layer = 0; layer < Layers::Count; layer++) {
        SCOPED_TRACE(layer);
        thing->SetLayer(layer);
        sensor->stays = 0;
        Frame(3, 0.021f);
        EXPECT_EQ(sensor->stays > 0, layer == GameLayers::Level);
    }
    for (const int layer : {9, 12, 14, 15, 16, 19, 20, 21})
        EXPECT_FALSE(Layers::Default() & Layers::Of(layer)) << layer;
    for (const int layer : {0, 8, 10, 11, 17}) EXPECT_TRUE(Layers::Default() & Layers::Of(layer)) << layer;
}

TEST_F(GameTest, SceneFilesCanUseTheNamesOfLayers) {
    EXPECT_EQ(Layers::Find("ShotSurface"), 14);
    EXPECT_EQ(Layers::Find("Hitbox"), 15);
    EXPECT_EQ(Layers::Find("Occluder"), 16);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
