#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/defuse/DefuseController.h"
#include "tarnwick/game/defuse/RoundEndingState.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/hit/HitRecord.h"
#include "tarnwick/room/RoomFixture.h"

namespace Vornhelm::Tarnwick::Game::Defuse {
namespace {

/// The game's own rules, in the local player's room. Some tests let a guest in.
class DefuseTest : public RoomTest {
  protected:
    void SetUp() override {
        RoomService::Client().SetNickName("Anna");
        EnterRoom("match");
        controller = Copy(ResourceLoader::Load<DefuseController>("GameModes/Controllers/Defuse"));
    }
    const RoomPlayer& Local() { return RoomService::Client().LocalPlayer(); }

    Ref<DefuseController> controller;
    Guest guest;
};

TEST_F(DefuseTest, ConsecutiveLossesPayMoreAndAWinPaysTheMost) {
    PlayerProps::SetTeam(Local(), Team::Ct);
    std::string money;
    for (const Team winner : {Team::Tr, Team::Tr, Team::Tr, Team::Tr, Team::Tr, Team::Ct, Team::Tr}) {
        Realtime::Table changes;
        RoomProps::WriteConsecutiveLoss(changes, TeamExtensions::Opposite(winner));
        RoomService::Client().SetRoomProperties(changes);
        PlayerProps::SetMoney(Local(), 0);
        controller->PayRoundReward(winner);
        money += ToText(PlayerProps::GetMoney(Local())) + " ";
    }
    EXPECT_EQ(money, "1600 2100 2600 3100 3100 3200 1600 ");

    PlayerProps::SetMoney(Local(), 11000);
    controller->PayRoundReward(Team::Ct);
    EXPECT_EQ(PlayerProps::GetMoney(Local()), 12000) << "the money exceeds its maximum";
}

TEST_F(DefuseTest, LatecomersStartWithTheMoneyOfTheFirstRound) {
    const struct { int round, before, after; } cases[] = {{1, 12000, 900}, {2, 4100, 4100}, {2, 0, 900}};
    for (const auto& [round, before, after] : cases) {
        Realtime::Table changes;
        RoomProps::WriteRoundNumber(changes, round);
        RoomService::Client().SetRoomProperties(changes);
        PlayerProps::SetMoney(Local(), before);
        controller->PayStartMoney(round == 1);
        EXPECT_EQ(PlayerProps::GetMoney(Local()), after) << "round " << round;
    }
}

TEST_F(DefuseTest, TheBestPlayerHasMostKillsThenMostAssistsThenJoinedLast) {
    LetIn(guest);
    const RoomPlayer other = RoomService::Players()[1];
    EXPECT_FALSE(RoundEndingState::GetBestPlayer(Team::Tr));
    for (const RoomPlayer& player : {Local(), other}) PlayerProps::SetTeam(player, Team::Tr);
    Player::PlayerPropertyKeys::SetHealth(Local(), 100);
    EXPECT_EQ(RoundEndingState::GetBestPlayer(Team::Tr), Local()) << "chose a player who has only watched";
    Player::PlayerPropertyKeys::SetHealth(other, 100);
    EXPECT_EQ(RoundEndingState::GetBestPlayer(Team::Tr), other);
    PlayerProps::AddRoundAssist(Local());
    EXPECT_EQ(RoundEndingState::GetBestPlayer(Team::Tr), Local());
    PlayerProps::AddRoundKill(other);
    EXPECT_EQ(RoundEndingState::GetBestPlayer(Team::Tr), other);

    EXPECT_EQ(RoundEndingState::GetMvpText(Local(), MvpReason::DefusingBomb), "Anna defused the bomb");
    EXPECT_EQ(RoundEndingState::GetMvpText(nullptr, MvpReason::MostEliminations), "");
    EXPECT_EQ(RoundEndingState::GetMvpText(Local(), MvpReason::MostEliminations), "Anna")
        << "says that a player without kills has the most";
    PlayerProps::AddRoundKill(Local());
    EXPECT_EQ(RoundEndingState::GetMvpText(Local(), MvpReason::MostEliminations), "Anna: most kills");
    EXPECT_THROW(RoundEndingState::GetMvpText(Local(), MvpReason(4)), OutOfRangeError);
}

TEST_F(DefuseTest, DealingMoreThan40DamageCountsAsAnAssist) {
    for (const int damage : {40, 41}) {
        Player::Hit::HitRecord kill;
        kill.Victim = std::make_shared<Realtime::Player>(7, false);
        kill.Shooter = std::make_shared<Realtime::Player>(8, false);
        PlayerProps::AddDamage(kill.Victim, Local(), damage);
        controller.As<Player::Hit::HitEventsListener>()->OnHitEvent(kill);
        EXPECT_EQ(PlayerProps::GetAssists(Local()), damage > 40);
        Journal::TakeErrors();  // there is no view to show the kill
    }
}

TEST_F(DefuseTest, PlayersCannotJoinTheLargerTeam) {
    LetIn(guest);
    PlayerProps::SetTeam(RoomService::Players()[1], Team::Ct);
    EXPECT_FALSE(controller->CanJoinTeam(Team::Ct));
    EXPECT_TRUE(controller->CanJoinTeam(Team::Tr));
}

TEST_F(DefuseTest, GuardsSeeTheBombOnTheRadarOnlyWhenItIsSpotted) {
    const auto drawer =
        ResourceLoader::Load<DefuseController>("GameModes/Controllers/Defuse")->RadarBombDrawer();
    std::string seen;
    for (const Team team : {Team::None, Team::Tr, Team::Ct}) {
        PlayerProps::SetTeam(Local(), team);
        for (const bool isSpotted : {false, true})
            seen += drawer->IsShown(nullptr, isSpotted) ? "yes " : "no ";
    }
    EXPECT_EQ(seen, "no no yes yes no yes ");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::Defuse
