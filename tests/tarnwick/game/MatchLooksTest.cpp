#include "tarnwick/game/MatchLooks.h"

#include "engine/canvas/CanvasSystem.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/MeshFilter.h"
#include "engine/drawing/Model.h"
#include "engine/input/Input.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

class MatchLooksTest : public GameTest {
  protected:
    void Draw(int frames) {
        for (int i = 0; i < frames; i++) {
            Frame();
            device.Present();
        }
    }
    GraphicsDevice device{64, 64};
};

TEST_F(MatchLooksTest, AreReadyOnceThePlayerHasRestedInTheMenu) {
    world.System<CanvasSystem>();  // it knows whether the menu stands still
    SceneRenderer& renderer = *world.System<DrawingSystem>().GetSceneRenderer();
    const auto programs = [&] { return renderer.GetStatistics().programs; };
    const auto menu = SceneObject::CreateWith<MeshFilter>("Menu");
    Input::FeedTouch(1, TouchPhase::Began, {5, 5});
    const RoutineHandle preparing = menu->StartRoutine(MatchLooks::PrepareRoutine(true));
    Draw(200);
    EXPECT_EQ(programs(), 0) << "a finger is down";
    Input::FeedTouch(1, TouchPhase::Ended, {5, 5});
    for (int i = 0; i < 200 && preparing; i++) Draw(1);
    EXPECT_FALSE(preparing);

    const int ready = programs();
    const auto check = [&](const Material& material, const std::string& name) {
        renderer.PrepareLook(material);
        EXPECT_EQ(programs(), ready) << "MatchLooks lack " << name;
    };
    const auto checkAsset = [&](const std::string& path) { check(*Assets::Load<Material>(path), path); };
    for (const std::string& name : Assets::NamesIn("Effects/Looks")) checkAsset("Effects/Looks/" + name);
    for (const char* const path : {"Skins/High", "Skins/Lowest", "Player/Untouchable"}) checkAsset(path);
    const auto harbor = Assets::Load<Model>("Levels/Harbor/Harbor");
    for (const Model::Node& node : harbor->Nodes()) {
        for (const auto& material : node.materials) check(*material, material->Name());
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
