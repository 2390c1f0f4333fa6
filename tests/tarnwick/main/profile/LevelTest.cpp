#include "tarnwick/backend/client/services/StatsService.h"
#include "tarnwick/game/ui/final/LevelUpView.h"
#include "tarnwick/main/MenuFixture.h"
#include "tarnwick/profile/ProfileStatistics.h"

namespace Vornhelm::Tarnwick {
namespace {

using Main::Inventory::InventoryItemId;
using Main::Inventory::InventoryManager;
using Profile::ProfileManager;
using Profile::ProfileStatistics;

class LevelTest : public MenuTest {
  protected:
    void SetExperience(int total) {
        skerrow->Profile().Data().Set(ServiceProtocol::Profile::Experience, total);
    }

    Ref<ProfileManager> manager = ProfileManager::Instance();
    std::shared_ptr<Brannic::StatsStore> stats = Brannic::StatsService::Instance()->Store();
};

TEST_F(LevelTest, FollowsFromTheExperience) {
    struct {
        int total, level, experience;
    } cases[] = {
        {0, 0, 0},
        {2999, 0, 2999},
        {3000, 1, 0},
        {6099, 1, 3099},
        {6100, 2, 0},
        {74'099, 18, 4799},
        {74'100, 19, 0},
        {79'000, 19, 0},  // enough for a level after the last
        {2'000'000'000, 19, -1},
    };
    for (const auto& [total, level, experience] : cases) {
        SetExperience(total);
        EXPECT_EQ(manager->GetLevel(), level) << total;
        if (experience >= 0) EXPECT_EQ(manager->GetExperience(), experience) << total;
        EXPECT_EQ(manager->IsMaxLevel(), level == 19) << total;
    }
    SetExperience(3000);
    EXPECT_EQ(manager->GetLevelNumberText(skerrow->GetLocalPlayer(), manager->GetLevel()), "2");
    EXPECT_EQ(&manager->GetLevelDefinition(20), &manager->GetLevelDefinition(19));

    Brannic::BrannicClient::Shutdown();
    EXPECT_EQ(manager->GetLevel(), 0);
    EXPECT_EQ(manager->GetExperience(), 0);
    manager->AddExperience(100);
}

TEST_F(LevelTest, GainedExperienceRaisesTheLevel) {
    struct {
        int total, gained, level, experience;
    } cases[] = {{2900, 50, 0, 2950}, {2900, 250, 1, 150}, {0, 6200, 2, 100}, {74'000, 5000 + 200, 19, 200}};
    for (const auto& [total, gained, level, experience] : cases) {
        SetExperience(total);
        manager->AddExperience(gained);
        EXPECT_EQ(stats->GetInt("level"), level) << total;
        EXPECT_EQ(stats->GetInt("experience"), experience) << total;
    }
}

TEST_F(LevelTest, NoMatchGivesANewRankAfterTheHighest) {
    const auto view = AddTemplate<Game::UI::Final::LevelUpView>("UI/Match/LevelUp");
    for (const int total : {74'000, 74'100, 20'000'000}) {
        SetExperience(total);
        view->Show(3000);
        Frame(150);
        EXPECT_EQ(FindDescendant(*view, "Experience")->GetComponent<Label>()->Text(), "4900 / 4900") << total;
        EXPECT_EQ(FindDescendant(*view, "NewRank")->GetObject()->IsActive(), total == 74'000)
            << "the last new rank is missing, or was given again";
    }
}

TEST_F(LevelTest, TheHighestLevelGivesAVeteranMedalFourTimes) {
    EXPECT_FALSE(manager->CanGetVeteranMedal());
    EXPECT_THROW(Finish(manager->GetVeteranMedalAsync()), InvalidOperationError);

    using enum InventoryItemId;
    for (const InventoryItemId medal :
         {MedalVeteran2018Bronze, MedalVeteran2018Silver, MedalVeteran2018Gold, MedalVeteran2018Platinum}) {
        store.Accounts().AddExperience(account, 74'100);
        ASSERT_TRUE(RunUntil([&] { return manager->CanGetVeteranMedal(); }));
        ProfileStatistics::SetLevel(stats, 19);
        Finish(manager->GetVeteranMedalAsync());
        EXPECT_EQ(InventoryManager::Instance()->GetEquippedBadgeId(), medal);
        EXPECT_EQ(manager->GetLevel(), 0);
        EXPECT_EQ(store.Accounts().Stats(account)["level"], 0);
    }
    store.Accounts().AddExperience(account, 74'100);
    ASSERT_TRUE(RunUntil([&] { return manager->IsMaxLevel(); }));
    EXPECT_FALSE(manager->CanGetVeteranMedal());
    EXPECT_THROW(ProfileManager::GetVeteranExchangeId(ProfileManager::FindVeteranMedal()), Error);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
