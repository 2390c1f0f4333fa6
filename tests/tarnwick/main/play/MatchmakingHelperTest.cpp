#include "tarnwick/main/play/MatchmakingHelper.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Templates.h"
#include "engine/system/Device.h"
#include "tarnwick/OwnAddress.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/settings/MemoryStore.h"

using namespace Vornhelm::Tarnwick;

namespace {

/// The dialogs in which players choose a region and wait for a match.
class MatchmakingViews : public GameTest {
  protected:
    MatchmakingViews() {
        const auto root = SceneObject::Create("canvas", nullptr, RectTransform::StaticType());
        canvas = root->AddComponent<Canvas>()->GetTransform();
        regions = Make<RegionSelectDialog>("UI/RegionSelectDialog");
        search = Make<SearchGameDialog>("UI/SearchGameDialog");
    }
    template <class T>
    Ref<T> Make(const std::string& path) {
        return Copy(Assets::Load<T>(path), canvas);
    }
    Ref<Transform> canvas;
    Ref<RegionSelectDialog> regions;
    Ref<SearchGameDialog> search;
};

/// A menu that searches on a room server of its own.
class MenuSearch : public GameTest {
  protected:
    MenuSearch() {
        Device::Current().applicationVersion = "test";
        ServiceAddress::Current().host = address;
        Settings::GameSettingsStore::Instance().Settings()->RegionCode = "fra";
        world.SetSceneReader(ReadSceneFile);
        Scene::Load("SearchTest");
        Frame();
        helper = SceneObject::FindAnywhere<MatchmakingHelper>();
    }
    Task<RoomResult> Search() {
        const auto filter = std::make_shared<RoomSearchFilter>(Game::GameModes::Load("Defuse"));
        filter->SetFirstText("me");
        filter->SetFirstFlag(true);
        filter->SetSecondFlag(true);
        return helper->Search(filter);
    }

    const std::string address = OwnAddress();
    Realtime::Server server{Realtime::Server::Options{address}};
    Ref<MatchmakingHelper> helper;
};
class FoundRoom : public MenuSearch, public testing::WithParamInterface<bool> {};

}  // namespace

TEST_F(MatchmakingViews, ATapOnARegionSelectsItAndStoresItIfRequested) {
    regions->Hide();
    regions->SetSaveSelection(true);
    search->StartRoutine(regions->SelectRoutine());
    const auto rows = regions->GetObject()->FindAllInDescendants<RegionSelectRow>();
    ASSERT_EQ(rows.size(), RegionCatalog::Regions().size());
    EXPECT_EQ(rows[0]->RegionNameText()->Text(), "Frankfurt");
    rows[0]->ClickAction()();
    Frame(5);
    EXPECT_EQ(regions->SelectedRegion()->Code(), "fra");
    EXPECT_FALSE(regions->IsShown());
    EXPECT_EQ(Settings::GameSettingsStore::Instance().Settings()->RegionCode, "fra");

    search->StartRoutine(regions->SelectRoutine());
    regions->Close();
    Frame(3);
    EXPECT_EQ(regions->SelectedRegion(), nullptr);
    EXPECT_EQ(RegionCatalog::SelectedRegion()->Code(), "fra") << "closing the dialog changed the region";
    EXPECT_THROW(regions->Show(), NotImplementedError);
}

TEST_F(MatchmakingViews, AChosenRegionCanBeUsedEvenIfTheDeviceIsFull) {
    const auto storage = std::make_shared<MemoryStore>();
    storage->isFull = true;
    Settings::GameSettingsStore::Create(storage);
    regions->SetSaveSelection(true);
    search->StartRoutine(regions->SelectRoutine());
    regions->GetObject()->FindInDescendants<RegionSelectRow>()->ClickAction()();
    Frame(10);
    EXPECT_FALSE(regions->IsShown());
    EXPECT_EQ(RegionCatalog::SelectedRegion()->Code(), "fra");
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(MatchmakingViews, TheSearchViewShowsTheTimeUntilItIsHidden) {
    search->Hide();
    search->Show();
    search->SetOnlinePlayers(74);
    const auto texts = [&] {
        std::string all;
        for (const auto& label : search->GetObject()->FindAllInDescendants<Label>(true))
            all += label->Text() + "|";
        return all;
    };
    EXPECT_NE(texts().find("00:00|"), std::string::npos);
    EXPECT_NE(texts().find("74|"), std::string::npos);
    bool isCancelled = false;
    search->CancelButton()->Clicked().Raise();
    search->SetCancelAction(Engine::Action<>([&] { isCancelled = true; }));
    search->CancelButton()->Clicked().Raise();
    EXPECT_TRUE(isCancelled);
    search->Hide();
    EXPECT_EQ(texts().find("00:00"), std::string::npos);
}

TEST_F(RoomTest, PlayersLeaveTheirRoomIfTheMenuIsDestroyedWhileTheyWait) {
    world.SetSceneReader(ReadSceneFile);
    Scene::Load("SearchTest");
    Frame();
    EnterRoom("Defuse-1");
    const auto helper = SceneObject::FindAnywhere<MatchmakingHelper>();
    helper->StayInRoom();
    Frame();
    Destroy(helper->GetObject());
    EXPECT_TRUE(RunUntil([] { return !RoomService::Client().IsConnected(); }));
}

// Two parts of the code notice that the player has left. The second must not hide the next search.
TEST_F(RoomTest, ASearchRightAfterACancelledOneStaysVisible) {
    world.SetSceneReader(ReadSceneFile);
    Scene::Load("SearchTest");
    Frame();
    EnterRoom("Defuse-1");
    const auto helper = SceneObject::FindAnywhere<MatchmakingHelper>();
    const auto view = helper->GetObject()->FindInDescendants<SearchGameDialog>(true);
    view->Show();
    helper->StayInRoom();
    Frame();
    view->CancelButton()->Clicked().Raise();
    ASSERT_TRUE(RunUntil([&] { return !view->IsShown(); }));
    view->Show();
    Frame(30, 0.02f);
    EXPECT_TRUE(view->IsShown());
}

// As long as players have a place in a room, their next search skips it.
TEST_F(RoomTest, PlayersWhoLeaveAFoundRoomKeepNoPlaceInIt) {
    world.SetSceneReader(ReadSceneFile);
    Scene::Load("SearchTest");
    Frame();
    Guest other;
    other.client.Connect("127.0.0.1", server.Port(), "", Version);
    ASSERT_TRUE(PlayUntil(other, [&] { return other.client.IsConnected(); }));
    other.client.CreateRoom("theirs", {.playerTimeToLive = 25'000}, {});
    ASSERT_TRUE(PlayUntil(other, [&] { return other.client.InRoom(); }));
    Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
    Finish(RoomOperations::JoinRoom("theirs", {}, true));
    ASSERT_TRUE(PlayUntil(other, [&] { return other.client.PlayerCount() == 2; }));

    const Task<> leaving = SceneObject::FindAnywhere<MatchmakingHelper>()->LeaveRoom();
    ASSERT_TRUE(PlayUntil(other, [&] { return leaving.IsCompleted() && other.client.PlayerCount() == 1; }));
    EXPECT_EQ(other.client.CurrentRoom()->players.size(), 1u);
}

TEST_P(FoundRoom, IsLeftWithTheMenuUnlessItsMatchBegins) {
    const bool matchBegins = GetParam();
    const Task<RoomResult> search = Search();
    ASSERT_TRUE(RunUntil([&] { return search.IsCompleted(); }));
    ASSERT_TRUE(RoomService::Client().InRoom());
    if (matchBegins) ServiceScreens::LeaveMatch = [](const std::string&) {};
    Destroy(helper->GetObject());
    Frame(2);
    EXPECT_EQ(RoomService::Client().IsConnected(), matchBegins);
}
INSTANTIATE_TEST_SUITE_P(Ways, FoundRoom, testing::Bool());

TEST_F(MenuSearch, TheCancelButtonAlsoStopsAConnectionAttempt) {
    using enum Realtime::ConnectionState;
    const Realtime::Client& client = RoomService::Client();
    const Task<RoomResult> search = Search();
    ASSERT_TRUE(client.ConnectionState() == Connecting);
    helper->GetObject()->FindInDescendants<SearchGameDialog>(true)->CancelButton()->Clicked().Raise();
    EXPECT_TRUE(client.ConnectionState() == Disconnecting);
    ASSERT_TRUE(RunUntil([&] { return search.IsCompleted(); }));
    EXPECT_TRUE(search.IsCancelled());
}
