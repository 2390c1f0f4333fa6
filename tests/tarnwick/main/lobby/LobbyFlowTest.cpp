#include "tarnwick/main/lobby/LobbyFlow.h"

#include "engine/system/Device.h"
#include "realtime/Server.h"
#include "servers/players/TestPlayer.h"
#include "tarnwick/OwnAddress.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/search/SearchGameView.h"
#include "tarnwick/main/MenuFixture.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/messages/PartyInvites.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/settings/region/RegionSelectDialog.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Lobby {
namespace {

class LobbyFlowTest : public SocialServiceTest {
  protected:
    LobbyFlowTest() { RoomClient::RetryDelayWithoutNetwork = {}; }
};

TEST_F(LobbyFlowTest, NoMatchStartsAfterAnotherDeviceHasSignedThePlayerOut) {
    const auto elsewhere =
        Servers::TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "mine");
    ASSERT_TRUE(RunUntil([&] { return service->IsRefused(); }));
    const Task<> flow = LobbyFlow::RunMenuFlow();
    ASSERT_TRUE(RunUntil([&] { return flow.IsCompleted(); }));
    EXPECT_TRUE(flow.IsCancelled());
    EXPECT_FALSE(ServiceScreens::LeaveMatch);
}

TEST_F(LobbyFlowTest, NoMatchStartsIfThePlayerCancelsJustBefore) {
    CancellationSource cancellation;
    cancellation.Cancel();
    const Task<> flow = LobbyFlow::RunMenuFlow(cancellation.Token());
    ASSERT_TRUE(RunUntil([&] { return flow.IsCompleted(); }));
    EXPECT_TRUE(flow.IsCancelled());
    EXPECT_FALSE(ServiceScreens::LeaveMatch);
}

// An error logged by the game would fail this test.
TEST_F(LobbyFlowTest, ReportsThatAFriendsMatchCannotBeReached) {
    ServiceAddress::Current().host = OwnAddress();
    const Task<> joining = LobbyFlow::JoinFriendGame(Skerrow::ParseGameRoom("fra%Defuse-1"));
    ASSERT_TRUE(RunUntil([&] { return joining.IsCompleted(); }));
    Frame();
    EXPECT_EQ(OpenDialogs().size(), 1u);
}

TEST_F(LobbyFlowTest, ReportsThatAFriendsMatchIsOver) {
    Device::Current().applicationVersion = "test";
    ServiceAddress::Current().host = OwnAddress();
    const Realtime::Server rooms{Realtime::Server::Options{OwnAddress()}};
    const Task<> joining = LobbyFlow::JoinFriendGame(Skerrow::ParseGameRoom("fra%Defuse-1"));
    ASSERT_TRUE(RunUntil([&] { return joining.IsCompleted(); }));
    Frame(2);
    const Ref<Dialog> alert = SceneObject::FindAnywhere<Dialog>();
    ASSERT_TRUE(alert);
    EXPECT_EQ(FindDescendant(*alert, "Panel/Text")->GetComponent<Label>()->Text(),
              *LocalizationTerms::MatchErrors::Over());
}

TEST_F(LobbyFlowTest, JoiningAFriendCancelsThePlayersOwnSearch) {
    ServiceAddress::Current().host = OwnAddress();
    const auto search = AddTemplate<SearchGameDialog>("UI/SearchGameDialog");
    bool isSearching = true;
    search->SetCancelAction(Engine::Action<>([&] { isSearching = false; }));
    search->Show();
    ServiceScreens::Search = search;
    const auto regions = AddTemplate<RegionSelectDialog>("UI/RegionSelectDialog");
    search->StartRoutine(regions->SelectRoutine());
    const Task<> joining = LobbyFlow::JoinFriendGame(Skerrow::ParseGameRoom("fra%Defuse-1"));
    Frame(2);
    EXPECT_FALSE(isSearching);
    EXPECT_TRUE(RunUntil([&] { return joining.IsCompleted() && !regions->IsShown(); }));
}

TEST_F(LobbyFlowTest, PlayersRefusedByAPartyKeepSearchingAndKeepTheInvitation) {
    const auto search = AddTemplate<SearchGameDialog>("UI/SearchGameDialog");
    bool isSearching = true;
    search->SetCancelAction(Engine::Action<>([&] { isSearching = false; }));
    ServiceScreens::Search = search;
    const auto host =
        Servers::TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "host");
    host->Ask({{"kind", "createLobby"}});
    const std::string lobby = store.Players().Get(std::stoi(host->id)).lobby;
    const auto sender = Skerrow::ParsePlayerRecord(Format("0;{0};Host;;;", host->id));
    Messages::PartyInvites::Add(std::make_shared<Brannic::LobbyInvite>(lobby, sender, 1));
    host->Ask({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    Finish(LobbyFlow::JoinLobby(lobby));
    EXPECT_TRUE(isSearching) << "the search ended although the party refused the player";
    EXPECT_EQ(Messages::PartyInvites::Pending().Count(), 1u) << "the invitation is gone";
    EXPECT_FALSE(service->IsInLobby());

    host->Ask({{"kind", "setLobby"}, {"setting", "flag"}, {"value", true}});
    Finish(LobbyFlow::JoinLobby(lobby));
    EXPECT_FALSE(isSearching);
    EXPECT_EQ(Messages::PartyInvites::Pending().Count(), 0u);
    EXPECT_TRUE(service->IsInLobby());
}

TEST_F(LobbyFlowTest, NoMatchStartsWhileThePlayerIsJoiningAParty) {
    const auto search = AddTemplate<SearchGameDialog>("UI/SearchGameDialog");
    CancellationSource cancellation;
    search->SetCancelAction(Engine::Action<>([&] { cancellation.Cancel(); }));
    ServiceScreens::Search = search;
    const auto host =
        Servers::TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "host");
    host->Ask({{"kind", "createLobby"}});
    const Task<> joining = LobbyFlow::JoinLobby(store.Players().Get(std::stoi(host->id)).lobby);
    const Task<> match = LobbyFlow::RunMenuFlow(cancellation.Token());
    ASSERT_TRUE(RunUntil([&] { return joining.IsCompleted() && match.IsCompleted(); }));
    EXPECT_TRUE(service->IsInLobby());
    EXPECT_TRUE(match.IsCancelled());
}

TEST_F(LobbyFlowTest, AFailedInvitationDoesNotInterruptAMatchThatHasStarted) {
    const Task<> inviting = LobbyFlow::InvitePlayer("1");
    service->Close();
    world.SetSceneReader([](const std::string&, World&, const std::shared_ptr<Scene>&) {});
    Scene::Load("Match");
    Frame(2);
    EXPECT_FALSE(inviting.IsCompleted());
    service->Connect();  // which ends all pending requests
    ASSERT_TRUE(RunUntil([&] { return inviting.IsCompleted(); }));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    EXPECT_TRUE(OpenDialogs().empty());
}

TEST_F(LobbyFlowTest, WaitingForAFriendsMatchCanBeCancelled) {
    ServiceAddress::Current().host = OwnAddress();
    const Task<> joining = LobbyFlow::JoinFriendGame(Skerrow::ParseGameRoom("fra%Defuse-1"));
    Frame(2);
    const Ref<Dialog> wait = SceneObject::FindAnywhere<Dialog>();
    ASSERT_TRUE(wait);
    Tap(CenterOf(*wait->GetObject()->FindAllInDescendants<Button>().at(0)));
    ASSERT_TRUE(RunUntil([&] { return joining.IsCompleted(); }));
    Frame(2);
    EXPECT_TRUE(OpenDialogs().empty());
}

/// The messages for players who cannot rejoin their match, find no other one, or have searched for too long.
class LostMatch : public MenuTest, public testing::WithParamInterface<const char*> {};

// Players who lose the connection to a match return to their party.
TEST_P(LostMatch, PlayersAreNotAskedToLeaveTheParty) {
    world.SetSceneReader([](const std::string& name, World& to, const std::shared_ptr<Scene>& scene) {
        if (name == SectionNames::Game) ReadSceneFile(name, to, scene);
    });
    skerrow->Send(JsonMap{{"kind", "createLobby"}});
    ASSERT_TRUE(RunUntil([&] { return skerrow->IsInLobby(); }));
    Finish(LobbyFlow::RunMenuFlow());
    ServiceScreens::LeaveMatch(*LocalizationTerms::Get(GetParam()));
    EXPECT_TRUE(RunUntil([] { return Scene::IsLoaded(SectionNames::Main); }));
}
INSTANTIATE_TEST_SUITE_P(Reasons, LostMatch,
                         testing::Values("MatchErrors.ReconnectFailed", "MatchErrors.NoneFound",
                                         "Common.Text2"));

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
