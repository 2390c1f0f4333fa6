#include "tarnwick/game/MatchShaders.h"

#include "engine/drawing/Model.h"
#include "engine/drawing/SceneRenderer.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

class MatchShadersTest : public GameTest {};

TEST_F(MatchShadersTest, CoverTheMaterialsOfAMatch) {
    GraphicsDevice device(64, 64);
    SceneRenderer renderer(device);
    MatchShaders::PrepareAll(renderer);
    const auto programs = [&] { return renderer.GetStatistics().programs; };
    const int ready = programs();
    const auto check = [&](const Material& material, const std::string& name) {
        renderer.PrepareMaterial(material);
        EXPECT_EQ(programs(), ready) << "MatchShaders does not prepare " << name;
    };
    const auto checkAsset = [&](const std::string& path) { check(*Assets::Load<Material>(path), path); };
    for (const std::string& name : Assets::NamesIn("Effects/Looks")) checkAsset("Effects/Looks/" + name);
    for (const char* const path : {"Skins/High", "Skins/Lowest", "Player/Untouchable"}) checkAsset(path);
    const auto harbor = Assets::Load<Model>("Levels/Harbor/Harbor");
    for (const Model::Node& node : harbor->Nodes()) {
        for (const auto& material : node.materials) check(*material, material->Name());
    }
}

TEST_F(MatchShadersTest, ArePreparedInTheBackground) {
    MatchShaders& looks = world.System<MatchShaders>();
    looks.Prepare();
    EXPECT_TRUE(looks.AreReady()) << "waits though there is no graphics device";

    GraphicsDevice device(64, 64);
    looks.Prepare();
    device.SetTarget(device.Screen());
    device.ClearColour(1, 0, 0, 1);  // the game can draw in the meantime
    EXPECT_EQ(device.Screen().Read().At(0, 0)[0], 255);
    EXPECT_TRUE(RunUntil([&] { return looks.AreReady(); }));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
