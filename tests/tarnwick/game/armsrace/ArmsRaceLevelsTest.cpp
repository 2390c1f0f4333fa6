#include <gtest/gtest.h>

#include <thread>

#include "tarnwick/game/armsrace/ArmsRaceProps.h"
#include "tarnwick/game/armsrace/ArmsRaceRpcHelper.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {
namespace {

class ArmsRaceLevelsTest : public RoomTest {
  protected:
    void SetUp() override {
        pool.RegisterPrefab<ArmsRaceRpcHelper>();
        RoomService::Client().SetObjectPool(&pool);
        EnterRoom("match");
        SceneObject::Create("Match")->AddComponent<View>()->StartRoutine(
            ArmsRaceRpcHelper::InstantiationRoutine({}));
        ASSERT_TRUE(RunUntil([] { return ArmsRaceRpcHelper::HasInstance(); }));
        LetIn(guest);
        ASSERT_TRUE(PlayUntil(guest, [&] { return guest.object.ViewId() != 0; }));
        const auto hear = [this](const char* what) {
            return [this, what](const RoomPlayer& player) {
                events += Format("{0}{1}{2} ", what, player->ActorNumber(), ArmsRaceProps::GetLevel(player));
            };
        };
        ArmsRaceRpcHelper::Instance()->SetLevelUpHandler(hear("+"));
        ArmsRaceRpcHelper::Instance()->SetLevelDownHandler(hear("-"));
    }
    bool Hears(const std::string& all) {
        return PlayUntil(guest, [&] { return events.size() >= all.size(); }) && events == all;
    }
    NetworkObjectPool pool;
    Guest guest;
    std::string events;  // level changes: up or down, whose, and the new level
};

TEST_F(ArmsRaceLevelsTest, TwoLevelUpsAtOnceCountOnceAndNobodyFallsBelowTheFirstWeapon) {
    const auto helper = ArmsRaceRpcHelper::Instance();
    const RoomPlayer local = RoomService::Client().LocalPlayer();
    EXPECT_EQ(ArmsRaceProps::AddWeaponKill(local), 1);
    helper->SendLevelUp();
    helper->SendLevelUp();
    EXPECT_EQ(ArmsRaceProps::GetLevel(local), 0) << "the level counted before everybody was notified of it";
    ASSERT_TRUE(Hears("+11 ")) << events;
    EXPECT_EQ(ArmsRaceProps::GetWeaponKills(local), 0);
    helper->SendLevelDown();
    ASSERT_TRUE(Hears("+11 -10 ")) << events;
    helper->SendLevelDown();
    ASSERT_TRUE(Hears("+11 -10 -10 ")) << events;
}

TEST_F(ArmsRaceLevelsTest, ARepeatedLevelUpKeepsTheKillsMadeSince) {
    ArmsRaceRpcHelper::Instance()->SetLevelUpHandler([&](const RoomPlayer& player) {
        events += Format("{0} ", ArmsRaceProps::AddWeaponKill(player));  // before the second call arrives
    });
    const RoomPlayer copy = RoomService::Players()[1];
    for (int i = 0; i < 2; i++) guest.client.Call(guest.object, "LevelUpViaServer", {1}, true);
    ReceiveFrom(guest);
    EXPECT_EQ(events, "1 ");
    EXPECT_EQ(ArmsRaceProps::GetWeaponKills(copy), 1);
}

TEST_F(ArmsRaceLevelsTest, PlayersWhoReachALevelFirstRankHigher) {
    const auto ranking = [&] {
        std::string numbers;
        for (const auto& player : ArmsRaceProps::SortByRank(RoomService::Players())) {
            numbers += ToText(player->ActorNumber());
        }
        return numbers;
    };
    guest.client.Call(guest.object, "LevelUpViaServer", {1}, true);
    ASSERT_TRUE(Hears("+21 ")) << events;
    EXPECT_EQ(ranking(), "21");
    std::this_thread::sleep_for(std::chrono::milliseconds(2));  // the room's clock counts whole milliseconds
    ArmsRaceRpcHelper::Instance()->SendLevelUp();
    ASSERT_TRUE(Hears("+21 +11 ")) << events;
    EXPECT_EQ(ranking(), "21");
    guest.client.Call(guest.object, "LevelDownViaServer", {-7}, true);
    ASSERT_TRUE(Hears("+21 +11 -20 ")) << events;
    EXPECT_EQ(ranking(), "12");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
