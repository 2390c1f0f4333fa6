#include "engine/runtime/Text.h"
#include "engine/scene/AssetFixture.h"
#include "engine/scene/Scene.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/level/SpawnPointChooser.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

/// The game's own assets, with the example level and mode from docs/adding.md.
class AddingPage : public AssetTest {
  protected:
    AddingPage() {
        namespace fs = std::filesystem;
        for (const auto& entry : fs::recursive_directory_iterator("assets")) {
            const fs::path copy = fs::path(folder) / entry.path().lexically_relative("assets");
            if (entry.is_directory()) {
                fs::create_directories(copy);
            } else {
                fs::create_symlink(fs::absolute(entry.path()), copy);
            }
        }
        const std::string page(AsText(ReadFile("docs/adding.md").value()));
        for (const std::string file :
             {"Levels/Dusk.yaml", "scenes/Dusk.yaml", "GameModes/Controllers/Blitz.yaml"}) {
            const std::vector<std::string> parts = Split(page, "```yaml\n# assets/" + file + "\n");
            Write(file, Split(parts.at(1), "```")[0]);
        }
    }
};

TEST_F(AddingPage, ExampleLevelIsReadyForBothTeams) {
    const Level::LevelRef level = Level::LevelCatalog::FindByName("Dusk");
    EXPECT_EQ(level->GetDisplayName(), "Dusk");
    EXPECT_TRUE(level->GetFullScreenImage());
    EXPECT_FALSE(level->GetGameModes().empty());
    Scene::Load(level->GetSceneName());
    Frame(2);
    EXPECT_NO_THROW(SpawnPointChooser());
}

TEST_F(AddingPage, ExampleModeLoadsFromItsFile) {
    const Ref<GameController> mode = Assets::Load<GameController>("GameModes/Controllers/Blitz");
    ASSERT_TRUE(mode);
    EXPECT_EQ(mode->MaxPlayers(), 10);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
