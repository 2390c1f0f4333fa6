#include "engine/drawing/Surroundings.h"

#include "engine/drawing/DrawingSystem.h"
#include "engine/scene/AssetFixture.h"

using namespace Engine;

using SurroundingsTest = AssetTest;

TEST_F(SurroundingsTest, ACameraUsesTheLightOfItsOwnSceneOrElseOfTheLastOne) {
    const auto strengthFor = [&](const Ref<Camera>& camera) {
        return world.System<DrawingSystem>().LightingFor(*camera).sunStrength;
    };
    const auto camera = SceneObject::CreateWith<Camera>("Camera");
    EXPECT_EQ(strengthFor(camera), Lighting().sunStrength);
    Write("scenes/Stand.yaml", "Light: {Surroundings: {_sunStrength: 2}}\nStandCamera: {Camera: }\n");
    Write("scenes/Level.yaml", "Light: {Surroundings: {_sunStrength: 3}}\n");
    Scene::LoadAdditive("Stand");
    Scene::LoadAdditive("Level");
    Frame(2);
    EXPECT_EQ(strengthFor(camera), 3);
    EXPECT_EQ(strengthFor(SceneObject::Find("StandCamera")->GetComponent<Camera>()), 2);
}
