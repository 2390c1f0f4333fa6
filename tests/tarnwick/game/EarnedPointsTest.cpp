#include "tarnwick/game/EarnedPoints.h"

#include "tarnwick/core/GameFixture.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

class EarnedPointsTest : public GameTest {
  protected:
    /// The player writes a counter, and this client judges it. What it holds then.
    int Write(int kills) {
        const Realtime::Table changes{{PlayerProps::KillsKey, kills}};
        player->Properties()->Merge(changes);
        points.Check(player, changes);
        return PlayerProps::GetKills(player);
    }
    const RoomPlayer player =
        std::make_shared<Realtime::Player>(2, false, Realtime::MakeTable({{PlayerProps::KillsKey, 7}}));
    EarnedPoints points;
};

TEST_F(EarnedPointsTest, NobodyHasMoreThanTheOthersHaveSeen) {
    points.Begin({player});
    EXPECT_EQ(Write(8), 8) << "he had earned it before";
    const int most = Write(1'000'000);
    EXPECT_LT(most, 15);
    EXPECT_EQ(Write(std::numeric_limits<int>::max()), most);
    points.Earn(player, PlayerProps::KillsKey, 1);
    points.Earn(player, PlayerProps::KillsKey, 1);
    EXPECT_EQ(Write(most + 1), most + 1);
    EXPECT_EQ(Write(most + 2), most + 2);
    EXPECT_EQ(Write(most + 3), most + 2);
    points.Reset({player});
    EXPECT_EQ(PlayerProps::GetKills(player), 0) << "the warm-up is over";
    EXPECT_LT(Write(1'000'000), 8);
    EXPECT_EQ(Write(0), 0);
    EXPECT_EQ(Write(std::numeric_limits<int>::min()), std::numeric_limits<int>::min());
    EXPECT_LT(Write(1), 0);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
