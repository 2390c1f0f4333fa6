#include "tarnwick/game/GameMode.h"

#include "tarnwick/core/GameFixture.h"
#include "tarnwick/game/LevelDefinition.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

class GameModesTest : public GameTest {};

TEST_F(GameModesTest, EachModeHasTextsAPictureAndALevel) {
    EXPECT_GE(GameModes::Names().size(), 3u);
    for (const std::string& mode : GameModes::Names()) {
        EXPECT_NE(GameModes::GetLocalizedName(mode), "") << "assets/texts has no Mode." << mode;
        EXPECT_NE(GameModes::GetLocalizedDescription(mode), "")
            << "assets/texts has no Mode." << mode << ".Description";
        EXPECT_NO_THROW(GameModes::GetPicture(mode));
        EXPECT_GE(GameModes::Load(mode)->GetMaxPlayers(), 2) << "_maxPlayers is too small in " << mode;
        EXPECT_FALSE(Level::LevelCatalog::FindByMode(mode).empty())
            << "no level in assets/Levels names " << mode << " in its _gameModes";
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
