#include "tarnwick/game/EarnedPoints.h"

#include "tarnwick/core/GameFixture.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

class EarnedPointsTest : public GameTest {
  protected:
    static RoomPlayer Make(int32_t number, bool isLocal) {
        return std::make_shared<Realtime::Player>(number, isLocal,
                                                  Realtime::MakeTable({{PlayerProps::KillsKey, 7}}));
    }
    /// Somebody writes a player's counter, and this client judges it. What it holds then.
    int Write(const RoomPlayer& writer, const RoomPlayer& owner, int kills) {
        const Realtime::Table changes{{PlayerProps::KillsKey, kills}};
        owner->Properties()->Merge(changes);
        points.Check(owner, changes, writer);
        return PlayerProps::GetKills(owner);
    }
    int Write(int kills) { return Write(player, player, kills); }

    const RoomPlayer player = Make(2, false);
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

TEST_F(EarnedPointsTest, TheMasterTakesAwayOnlyWhatNobodyHasSeen) {
    const RoomPlayer master = Make(1, false), own = Make(3, true);
    points.Begin({master, player, own});
    points.Earn(player, PlayerProps::KillsKey, 3);
    EXPECT_EQ(Write(10), 10);
    EXPECT_EQ(Write(master, player, 9), 9);
    EXPECT_EQ(Write(master, player, 0), 3) << "this client has seen them";
    EXPECT_EQ(Write(0), 0) << "he himself may begin anew";

    EXPECT_EQ(Write(own, own, 8), 8);
    EXPECT_EQ(Write(master, own, 0), 8);
    EXPECT_EQ(Write(own, own, 0), 0);
    EXPECT_EQ(Write(master, own, 5), 0) << "a late correction of the warm-up";
    const Realtime::Table best{{PlayerProps::MvpCountKey, 1}};
    own->Properties()->Merge(best);
    points.Check(own, best, master);
    EXPECT_EQ(PlayerProps::GetMvpCount(own), 1) << "that he alone counts";
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
