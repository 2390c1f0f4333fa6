#include "engine/scene/Templates.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/LevelUpView.h"
#include "tarnwick/game/ui/final/NextLevelVotingView.h"
#include "tarnwick/game/ui/final/RewardView.h"
#include "tarnwick/game/ui/final/WaitForNextGameView.h"
#include "tarnwick/game/ui/final/WhoKillView.h"
#include "tarnwick/game/ui/final/WinnersView.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {
namespace {

using Main::Inventory::InventoryItemId;

/// The screens at the end of a life and of a match.
class EndScreensTest : public UiTest {
  protected:
    EndScreensTest() {
        Main::Inventory::InventoryManager::InitializeInstance();
        Profile::ProfileManager::InitializeInstance();
    }

    static RoomPlayer MakePlayer(int32_t number, const std::string& name, Team team) {
        return std::make_shared<Realtime::Player>(
            number, number == 1,
            Realtime::MakeTable({{Realtime::Player::NameKey, name},
                                 {PlayerProps::TeamKey, team},
                                 {PlayerProps::UidKey, "10000" + Engine::ToText(number)},
                                 {PlayerProps::BadgeKey, InventoryItemId::MedalAssistanceGold}}));
    }
    /// Whether the object and all its parents are active.
    static bool IsSeen(const Component& on, const std::string& path) {
        return FindDescendant(on, path)->GetObject()->IsActive();
    }
    static std::string TextOf(const Component& on, const std::string& path) {
        return FindDescendant(on, path)->GetComponent<Label>()->Text();
    }

    RoomPlayer ash = MakePlayer(1, "Ash", Team::Ct);
    RoomPlayer birch = MakePlayer(2, "Birch", Team::Tr);
};

TEST_F(EndScreensTest, ExperienceFillsTheBarAndRaisesTheRank) {
    const auto final = AddTemplate<FinalView>("UI/Match/Final");
    const auto view = final->GetResultTab<LevelUpView>();
    EXPECT_FALSE(view->IsShown());
    const int needed = Profile::ProfileManager::Instance()->GetLevelUpExperience(0);
    view->Show(needed + 500);
    EXPECT_FALSE(IsSeen(*view, "NewRank"));
    Frame(150);  // a second's pause, then two for a full bar
    TakePicture("LevelUp");
    EXPECT_FALSE(IsSeen(*view, "NewRank"));
    final->ShowStatisticsTab();
    Frame(2);
    final->ShowResultTab();  // the animation continues where it was
    Frame(130);
    EXPECT_TRUE(IsSeen(*view, "NewRank"));
    EXPECT_EQ(TextOf(*view, "NewRank/Number"), "2");
    EXPECT_EQ(TextOf(*view, "Experience"),
              Format("500 / {0}", Profile::ProfileManager::Instance()->GetLevelUpExperience(1)));
    TakePicture("NewRank");

    bool isClosed = false;
    final->Close();
    final->SetCloseHandler([&] { isClosed = true; });
    final->Close();
    EXPECT_TRUE(isClosed);
    final->ShowStatisticsTab();
    EXPECT_FALSE(view->GetObject()->IsActive());
    EXPECT_TRUE(final->StatisticsTab()->IsActive());
}

TEST_F(EndScreensTest, VotesAreShownBelowTheirLevels) {
    const auto final = AddTemplate<FinalView>("UI/Match/Final");
    const auto view = final->GetResultTab<NextLevelVotingView>();
    const std::vector<Level::LevelRef> levels = Level::LevelCatalog::FindByMode("Deathmatch");
    ASSERT_GE(levels.size(), 2u);
    view->Show();
    view->SetTitle("Vote for the next map");
    view->SetLevels(levels);
    view->SetTimeLeft(11.4);
    view->SetVotes("Quarry", 9, true);
    view->SetVotes("Harbor", 2, false);
    final->GetResultTab<WaitForNextGameView>()->Show();
    final->GetResultTab<WaitForNextGameView>()->SetTitle("Next match starts in");
    TakePicture("Voting");

    std::string vote;
    view->SetVoteHandler([&](const std::string& level) { vote = level; });
    int checked = 0;
    for (const auto& level : view->GetObject()->FindAllInDescendants<NextLevelView>(false)) {
        for (const auto& mark : level->GetObject()->FindAllInDescendants<NextLevelVoteView>(false)) {
            checked += FindDescendant(*mark, "Check")->GetComponent<Image>()->IsEnabled();
        }
        if (level->VoteHandler()) level->VoteHandler()();
    }
    EXPECT_EQ(checked, 6 + 2);
    EXPECT_EQ(vote, levels.back()->GetName());
    EXPECT_THROW(view->SetVotes("Moon", 1, false), KeyNotFoundError);

    view->SetLevels({levels[0]});
    EXPECT_THROW(view->MarkVoted(levels[1]->GetName()), KeyNotFoundError);
}

TEST_F(EndScreensTest, RewardsAppearOneAfterAnother) {
    const auto final = AddTemplate<FinalView>("UI/Match/Final");
    const auto view = final->GetResultTab<RewardView>();
    RewardMessage coins, skin, unknown;
    coins.coins = 51;
    coins.kind = RewardMessage::Kind::DropInGame;
    skin.itemId = Main::Inventory::InventoryManager::Instance()->GetAllSkins()[0]->Id();
    skin.kind = RewardMessage::Kind::GoodGame;
    unknown.itemId = InventoryItemId(99999);
    unknown.bonus = true;
    view->Enqueue(coins, ash);  // arrives while the view is hidden
    EXPECT_THROW(view->Enqueue(coins, nullptr), ArgumentNullError);
    view->Show();
    const auto rows = [&] { return view->GetObject()->FindAllInDescendants<RewardItemView>(false); };
    EXPECT_EQ(rows().size(), 1u);
    view->Enqueue(skin, birch);
    view->Enqueue(unknown, birch);
    Frame(20);
    EXPECT_EQ(rows().size(), 1u);
    final->ShowStatisticsTab();
    Frame(2);
    final->ShowResultTab();
    Frame(80);
    ASSERT_EQ(rows().size(), 3u);
    EXPECT_EQ(TextOf(*rows()[0], "ItemName"), "") << "the bonus is not the first one";
    EXPECT_EQ(TextOf(*rows()[1], "ItemName"), "51 coins");
    EXPECT_EQ(TextOf(*rows()[2], "Name"), "Birch");
    TakePicture("Rewards");
}

TEST_F(EndScreensTest, TheLocalPlayersRewardIsVisibleBelowManyOthers) {
    const auto final = AddTemplate<FinalView>("UI/Match/Final");
    const auto view = final->GetResultTab<RewardView>();
    RewardMessage coins;
    coins.coins = 10;
    view->Show();
    for (int i = 0; i < 8; i++) view->Enqueue(coins, birch);
    view->Enqueue(coins, ash);
    view->Enqueue(coins, birch);
    const int framesEach = int(view->GetAnimationInterval() * 60) + 2;
    Frame(10 * framesEach);
    const auto rows = view->GetObject()->FindAllInDescendants<RewardItemView>(false);
    ASSERT_EQ(rows.size(), 10u);
    const Rect list = RectangleOf(*view).ScreenRect(), own = RectangleOf(*rows[8]).ScreenRect();
    EXPECT_TRUE(list.Contains(own.Center()));
}

TEST_F(EndScreensTest, WinnersAreShownWithTheirTeam) {
    const auto view = AddTemplate<Winners::WinnersView>("UI/Match/Winners");
    view->ShowWinTeam(Team::Tr, birch, "Best player: Birch");
    TakePicture("WinTeam");
    EXPECT_TRUE(IsSeen(*view, "Band/Team/Mvp"));
    EXPECT_EQ(TextOf(*view, "Band/Title"), "MATCH OVER") << "a player without a team is told of a defeat";
    view->ShowWinTeam(Team::Ct, nullptr, "");
    EXPECT_FALSE(IsSeen(*view, "Band/Team/Mvp"));
    EXPECT_TRUE(IsSeen(*view, "Band/Team/Emblem"));

    view->ShowWinPlayers(ash, birch, ash);
    TakePicture("WinPlayers");
    view->ShowWinPlayers(ash, birch, nullptr);
    EXPECT_FALSE(IsSeen(*view, "Band/Team"));
    EXPECT_TRUE(IsSeen(*view, "Band/Players/SecondTitle"));
    EXPECT_FALSE(IsSeen(*view, "Band/Players/ThirdTitle"));
}

TEST_F(EndScreensTest, DeadPlayersSeeWhoKilledThem) {
    const auto view = AddTemplate<WhoKillView>("UI/Match/WhoKill");
    const AssetRef<Sprite> picture = Assets::Load<Sprite>("Weapons/AKR12/AKR12_Preview");
    view->Show("AKR12", picture, birch, 104, 37);
    EXPECT_EQ(TextOf(*view, "Killer/Name"), "Birch");
    EXPECT_EQ(TextOf(*view, "Taken"), "104");
    EXPECT_THROW(view->Show("AKR", nullptr, birch, 104, 37), ArgumentNullError);
    TakePicture("WhoKill");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::UI::Final
