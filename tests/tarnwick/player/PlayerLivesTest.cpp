#include "tarnwick/player/PlayerLives.h"

#include <gtest/gtest.h>

using namespace Vornhelm::Tarnwick::Player;
using Beginning = PlayerLives::Beginning;

namespace {

constexpr int32_t player = 7;

/// A match in which the dead wait for 2 s. The player has begun a life after 100 s.
class Lives : public testing::Test {
  protected:
    Lives() {
        lives.SetPause(2, [this] { return isFighting; });
        EXPECT_EQ(Begin(100), Beginning::Allowed);
    }
    Beginning Begin(double time) { return lives.Begin(player, time, false); }

    PlayerLives lives;
    bool isFighting = true;
};

}  // namespace

TEST_F(Lives, FollowADeathAndAPause) {
    EXPECT_EQ(Begin(100.2), Beginning::Allowed) << "the match and his death had both called for one";
    EXPECT_EQ(Begin(100.4), Beginning::Refused);
    EXPECT_EQ(Begin(130), Beginning::Refused) << "he is alive";
    lives.End(player, 130, true);
    lives.End(player, 131.5, true);  // another hit on the dead
    EXPECT_EQ(Begin(131), Beginning::Refused);
    EXPECT_EQ(Begin(132), Beginning::Allowed);
    lives.ExpectAll();
    EXPECT_EQ(Begin(133), Beginning::Allowed) << "the match goes on";
    isFighting = false;
    EXPECT_EQ(Begin(133.5), Beginning::Allowed) << "nobody fights";
}

TEST_F(Lives, ThatHaveJustBegunAreNotGivenUpForProtection) {
    lives.End(player, 104, false);
    EXPECT_EQ(Begin(106), Beginning::Unprotected);
    lives.End(player, 150, false);
    EXPECT_EQ(Begin(152), Beginning::Allowed);
    lives.End(player, 154, true);
    EXPECT_EQ(Begin(156), Beginning::Allowed);
}

TEST_F(Lives, OfWhoChangesSidesInDeathBeginAtOnceButNotAllTheTime) {
    lives.End(player, 130, true);
    lives.ChangeSides(player);
    EXPECT_EQ(Begin(130.5), Beginning::Allowed);
    lives.End(player, 132, true);
    lives.ChangeSides(player);
    EXPECT_EQ(Begin(132.5), Beginning::Refused);
    EXPECT_EQ(Begin(134), Beginning::Allowed);
}

TEST_F(Lives, FromBeforeTheOwnJoinAreBelievedAndSoIsTheNext) {
    EXPECT_EQ(lives.Begin(player, 90, true), Beginning::Allowed);
    EXPECT_EQ(Begin(130), Beginning::Allowed);
    EXPECT_EQ(Begin(140), Beginning::Refused);
}

TEST_F(Lives, BeginOnlyWhileTheMatchLetsPlayersIn) {
    lives.SetTest([](int32_t, double time) { return time < 120; });
    lives.End(player, 110, true);
    EXPECT_EQ(Begin(119), Beginning::Allowed);
    lives.End(player, 121, true);
    EXPECT_EQ(Begin(129), Beginning::Refused);
}
