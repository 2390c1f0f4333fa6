#include "tarnwick/main/lobby/LobbyController.h"

#include "engine/runtime/Journal.h"
#include "engine/system/Device.h"
#include "realtime/Server.h"
#include "realtime/Times.h"
#include "servers/players/TestPlayer.h"
#include "tarnwick/OwnAddress.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/friends/FriendsController.h"
#include "tarnwick/main/lobby/LobbyFlow.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/ui/Dialogs.h"

namespace Vornhelm::Tarnwick::Main::Lobby {
namespace {

using Servers::TestPlayer;

/// The friends page, connected to a real service.
class LobbyControllerTest : public SocialServiceTest {
  protected:
    LobbyControllerTest() {
        ServiceAddress::Current().host = OwnAddress();  // for the rooms
        RoomClient::RetryDelayWithoutNetwork = {};
        AddTemplate<Dialogs>("UI/Dialogs");
        Inventory::InventoryManager::InitializeInstance();
        OpenTab();
    }

    void OpenTab() {
        tab = LoadTab<Friends::FriendsController>("Friends");
        tab->Init();
        tab->Open();
        Frame(2);
    }

    Ref<SceneObject> Find(const std::string& path) const {
        return FindDescendant(*tab, "FriendsPage/Party/" + path)->GetObject();
    }
    bool IsShown(const std::string& path) const { return Find(path)->IsActive(); }
    std::string Text(const std::string& path) const { return Find(path)->GetComponent<Label>()->Text(); }
    void TapOn(const std::string& path) { Tap(CenterOf(*Find(path)->GetTransform())); }
    void Answer(size_t button) {
        Frame(2);
        Tap(CenterOf(
            *SceneObject::FindAnywhere<Dialog>()->GetObject()->FindAllInDescendants<Button>()[button]));
        Frame(3);
    }
    static bool IsAskedForRegion() { return bool(SceneObject::FindAnywhere<RegionSelectDialog>()); }
    void CreateLobby() {
        TapOn("Alone/Create");
        // A dialog covers all buttons until the service answers, which may be after the party appears.
        ASSERT_TRUE(RunUntil([&] { return IsShown("Members") && !Dialogs::IsAnyShown(); }));
        Frame(2);
    }
    std::string LobbyId() { return store.Players().Get(std::stoi(service->GetLocalPlayer()->Id())).lobby; }
    std::unique_ptr<TestPlayer> Join(const std::string& name) {
        auto player = TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", name);
        player->Ask({{"kind", "joinLobby"}, {"id", LobbyId()}});
        return player;
    }
    /// Returns the party's owner.
    std::unique_ptr<TestPlayer> JoinAnothersParty() {
        auto host = TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "host");
        host->Ask({{"kind", "createLobby"}});
        const std::string lobby = store.Players().Get(std::stoi(host->id)).lobby;
        service->Send(JsonMap{{"kind", "joinLobby"}, {"id", lobby}});
        EXPECT_TRUE(RunUntil([&] { return IsShown("Members"); }));
        return host;
    }

    Ref<Friends::FriendsController> tab;
};

TEST_F(LobbyControllerTest, OwnersSeeThePartyAndItsChatUntilTheyLeave) {
    EXPECT_FALSE(IsShown("Members") || IsShown("Below"));
    CreateLobby();
    EXPECT_FALSE(IsShown("Alone/Create"));
    EXPECT_TRUE(IsShown("Below/Party/Buttons/Owner/Start"));
    EXPECT_EQ(Text("Options/Toolbar/Mode/Text"), "Defuse");

    const auto guest = Join("guest");
    const std::string name = TestPlayer::Field(guest->profile, "name").AsText();
    EXPECT_TRUE(RunUntil([&] { return Text("Members/Places/Member1/Name") == name; }));
    guest->Send({{"kind", "lobbyChat"}, {"value", "<b>Hi</b> {0}"}});
    EXPECT_TRUE(
        RunUntil([&] { return Text("Below/Party/Chat/Messages/Text").find("Hi") != std::string::npos; }));
    TakePicture("Party");

    // Leaving the page asks first, and a player who stays in the party stays on the page.
    bool mayClose = true;
    tab->RequestClose(Action<bool>([&](bool answer) { mayClose = answer; }));
    Answer(1);
    EXPECT_TRUE(RunUntil([&] { return !mayClose; }));
    TapOn("Below/Party/Buttons/Leave");
    Answer(0);
    EXPECT_TRUE(RunUntil([&] { return IsShown("Alone/Create"); }));
    EXPECT_EQ(Text("Below/Party/Chat/Messages/Text"), "");
}

TEST_F(LobbyControllerTest, OnlyTheOwnersStartButtonBeginsASearch) {
    CreateLobby();
    const auto guest = Join("guest");
    // As after a match: the party is still busy, but nobody has asked for another match.
    service->Send(JsonMap{{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    Frame(2);
    EXPECT_TRUE(
        RunUntil([&] { return Text("Below/Party/Chat/Messages/Text").find("ended") != std::string::npos; }));
    EXPECT_TRUE(service->GetLobby()->Joinable());
    EXPECT_FALSE(IsAskedForRegion());

    // The owner cancels before choosing a region.
    TapOn("Below/Party/Buttons/Owner/Start");
    ASSERT_TRUE(RunUntil([&] { return IsAskedForRegion(); }));
    EXPECT_FALSE(service->GetLobby()->Joinable());
    Frame(2);
    Tap(CenterOf(*FindDescendant(*SceneObject::FindAnywhere<RegionSelectDialog>(), "Panel/Close")));
    EXPECT_TRUE(RunUntil([&] { return service->GetLobby()->Joinable(); }));
    EXPECT_TRUE(Find("Below/Party/Buttons/Owner/Start")->GetComponent<Button>()->IsInteractable());
}

TEST_F(LobbyControllerTest, MembersWaitForTheOwnerUnlessTheOwnerIsPlaying) {
    const auto host = JoinAnothersParty();
    EXPECT_FALSE(IsShown("Below/Party/Buttons/Owner"));

    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    EXPECT_TRUE(RunUntil([&] { return IsShown("Search"); }));
    TakePicture("PartySearches");
    EXPECT_FALSE(IsShown("Search/Cancel"));
    EXPECT_TRUE(IsShown("Below/Party/Buttons/Leave")) << "members cannot leave while the party searches";
    // As if the player had been disconnected when the party was called into the match.
    host->Send({{"kind", "enterMatch"}, {"value", "fra%Defuse-1"}});
    EXPECT_TRUE(RunUntil([] { return RoomClient::IsActive(); }));
    EXPECT_TRUE(RunUntil([&] { return !IsShown("Search"); }));  // there are no rooms
    EXPECT_TRUE(IsShown("Below/Party/Buttons/Leave"));

    host->Ask({{"kind", "leaveLobby"}});
    EXPECT_TRUE(
        RunUntil([&] { return IsShown("Below/Party/Buttons/Owner/Start"); }));  // the player is the owner now
}

TEST_F(LobbyControllerTest, OwnersCanLeaveThePartyUntilTheMatchLoads) {
    CreateLobby();
    TapOn("Below/Party/Buttons/Owner/Start");
    ASSERT_TRUE(RunUntil([&] { return IsAskedForRegion(); }));
    // The party has been called into the match, but the owner's avatar is still loading.
    const std::string picture = "av0123456789abcdef";
    service->Profile().Data().Set(ServiceProtocol::Profile::Avatar, picture);
    ServiceScreens::Lobby->OnLobbyEvent({Skerrow::ParseGameRoom("fra%Defuse-1")});
    service->Profile().Data().Set(ServiceProtocol::Profile::Lobby, nullptr);
    ServiceScreens::Lobby->RefreshLobby();
    const auto loading = service->GetAvatarImage(picture);
    ASSERT_TRUE(RunUntil([&] { return loading.IsCompleted(); }));
    Frame(2);
    EXPECT_FALSE(ServiceScreens::LeaveMatch);
    Tap(CenterOf(*FindDescendant(*SceneObject::FindAnywhere<RegionSelectDialog>(), "Panel/Close")));
    EXPECT_TRUE(RunUntil([&] { return !IsAskedForRegion(); }));
}

TEST_F(LobbyControllerTest, MembersWhoseMenuWasLoadingFollowOnceItIsReady) {
    const auto host = JoinAnothersParty();
    tab->Close();
    ServiceScreens::Lobby = nullptr;
    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    host->Send({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}});
    ASSERT_TRUE(RunUntil([] { return bool(ServiceScreens::MissedRoom); }));
    tab->Open();
    EXPECT_TRUE(RoomClient::IsActive());
    EXPECT_TRUE(RunUntil([] { return !RoomClient::IsActive(); }));  // there are no rooms

    tab->Close();
    ServiceScreens::Lobby = nullptr;
    ServiceScreens::LeaveMatch = [](const std::string&) {};  // still looking at the results of the last match
    host->Send({{"kind", "lobbyGame"}, {"game", "fra%Defuse-2"}});
    ASSERT_TRUE(RunUntil([] { return bool(ServiceScreens::MissedRoom); }));
    ServiceScreens::LeaveMatch = nullptr;
    tab->Open();
    EXPECT_TRUE(RoomClient::IsActive());
}

TEST_F(LobbyControllerTest, MembersFollowThePartyIntoItsMatchAfterADisconnect) {
    const auto host = JoinAnothersParty();
    tab->Close();  // as when the connection is lost
    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    host->Send({{"kind", "enterMatch"}, {"value", "fra%Defuse-1"}});
    ASSERT_TRUE(RunUntil([&] {
        const auto game = service->GetLobby()->Owner()->GetPlayInGame();
        return game && game->GameRoom;
    }));
    tab->Open();
    EXPECT_TRUE(RoomClient::IsActive());
    EXPECT_TRUE(RunUntil([] { return !RoomClient::IsActive(); }));  // there are no rooms

    Destroy(tab->GetObject());  // as when the connection is lost again
    Scene::Unload("Friends");
    Frame();
    OpenTab();
    EXPECT_TRUE(RoomClient::IsActive());
}

TEST_F(LobbyControllerTest, MembersFollowTheOthersIfTheOwnerIsOffline) {
    const auto host = JoinAnothersParty();
    const auto guest = Join("guest");
    tab->Close();  // as when the connection is lost
    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    guest->Send({{"kind", "enterMatch"}, {"value", "fra%Defuse-1"}});
    const auto isPlaying = [](const Skerrow::UserRef& member) {
        const auto game = member->GetPlayInGame();
        return game && game->GameRoom;
    };
    ASSERT_TRUE(RunUntil([&] {
        const auto lobby = service->GetLobby();
        return !lobby->Joinable() && std::ranges::any_of(lobby->Members(), isPlaying);
    }));
    host->socket.Abort();
    ASSERT_TRUE(RunUntil([&] {
        return service->GetLobby()->Owner()->GetOnlineStatus() == Brannic::OnlineStatus::StateOffline;
    }));
    tab->Open();
    EXPECT_TRUE(RoomClient::IsActive());
    EXPECT_TRUE(RunUntil([] { return !RoomClient::IsActive(); }));  // there are no rooms
}

TEST_F(LobbyControllerTest, PlayersWhoLeaveDuringASearchCanStartTheirOwnParty) {
    const auto host = JoinAnothersParty();
    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    ASSERT_TRUE(RunUntil([&] { return IsShown("Search"); }));

    const auto leaving = service->Request(JsonMap{{"kind", "leaveLobby"}});
    ASSERT_TRUE(RunUntil([&] { return leaving.IsCompleted() && IsShown("Alone/Create"); }));
    Frame(2);
    CreateLobby();
    EXPECT_TRUE(Find("Below/Party/Buttons/Owner/Start")->GetComponent<Button>()->IsInteractable());
}

TEST_F(LobbyControllerTest, PlayersSwitchPartiesOnlyIfTheNewOneAcceptsThem) {
    const std::string chat = "Below/Party/Chat/Messages/Text";
    CreateLobby();
    const auto guest = Join("guest");
    guest->Ask({{"kind", "lobbyChat"}, {"value", "Hello"}});
    ASSERT_TRUE(RunUntil([&] { return Text(chat).find("Hello") != std::string::npos; }));
    const auto host = TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "host");
    host->Ask({{"kind", "createLobby"}});
    const std::string lobby = store.Players().Get(std::stoi(host->id)).lobby;
    const auto join = [&] {
        const Task<> joining = LobbyFlow::JoinLobby(lobby);
        Answer(0);
        EXPECT_TRUE(RunUntil([&] { return joining.IsCompleted(); }));
        for (const Ref<Dialog>& dialog : OpenDialogs()) dialog->Hide();
        Frame(2);
    };
    host->Ask({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    join();
    EXPECT_TRUE(service->IsLobbyOwner()) << "the player lost their own party for nothing";

    host->Ask({{"kind", "setLobby"}, {"setting", "flag"}, {"value", true}});
    const auto choice = Find("Dialogs/TypeDialog")->GetComponent<LobbyTypeSelectDialog>();
    choice->Show([](LobbyType) {});
    join();
    EXPECT_FALSE(choice->IsShown()) << "a member can still change the type of the party";
    EXPECT_EQ(service->GetLobby()->OwnerId(), host->id);
    EXPECT_EQ(Text(chat).find("Hello"), std::string::npos) << "the chat of the previous party is still shown";
}

// A modified client can name any level.
TEST_F(LobbyControllerTest, AnUnknownLevelDoesNotBreakTheParty) {
    const auto host = TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "host");
    host->Ask({{"kind", "createLobby"}});
    host->Ask({{"kind", "setLobby"}, {"setting", "mode"}, {"value", "Deathmatch"}});
    host->Ask({{"kind", "setLobby"}, {"setting", "levels"}, {"value", JsonList{"nowhere"}}});
    const std::string lobby = store.Players().Get(std::stoi(host->id)).lobby;
    const auto joining = service->Request(JsonMap{{"kind", "joinLobby"}, {"id", lobby}});
    ASSERT_TRUE(RunUntil([&] { return joining.IsCompleted() && IsShown("Members"); }));
    EXPECT_EQ(Text("Options/Toolbar/Mode/Text"), "Deathmatch");
}

TEST_F(LobbyControllerTest, ThePartysSearchSurvivesAShortDisconnectOfItsOwner) {
    Device::Current().applicationVersion = "test";
    Settings::GameSettingsStore::Instance().Settings()->RegionCode = "fra";
    world.SetSceneReader([](const std::string& name, World& to, const std::shared_ptr<Scene>& scene) {
        if (name != SectionNames::Game) ReadSceneFile(name, to, scene);
    });
    const Realtime::Server rooms{Realtime::Server::Options{OwnAddress()}};
    // Reconnect to a service at the same address as the rooms.
    service->Close();
    server = std::make_unique<Servers::PlayerServer>(
        store, Servers::PlayerServer::Settings{.host = OwnAddress(), .port = 0});
    ServiceAddress::Current().webSocketPort = server->Port();
    service->Connect();
    ASSERT_TRUE(RunUntil([&] { return service->Profile().IsLoaded(); }));

    CreateLobby();
    const auto guest = TestPlayer::SignedIn(ServiceAddress::Current().WebSocket(), "guest");
    guest->Ask({{"kind", "joinLobby"}, {"id", LobbyId()}});
    TapOn("Below/Party/Buttons/Owner/Start");
    ASSERT_TRUE(RunUntil([&] { return IsShown("Search"); }));

    // The service rejects a frame of this size and closes the connection.
    service->Send(JsonMap{{"kind", std::string(1 << 20, 'x')}});
    ASSERT_TRUE(RunUntil([&] { return !service->IsConnected(); }));
    EXPECT_TRUE(RunUntil([] { return bool(ServiceScreens::LeaveMatch); })) << "no match begins";
    EXPECT_TRUE(RoomService::Client().InRoom());
    EXPECT_EQ(TestPlayer::Field(guest->Next("lobby_game"), "game").AsText().substr(0, 4), "fra%");
}

TEST_F(LobbyControllerTest, PlayersWhoLeaveThePartyDoNotFollowItIntoAMatch) {
    Device::Current().applicationVersion = "test";
    const Realtime::Server rooms{Realtime::Server::Options{OwnAddress()}};
    Realtime::Client owner;
    owner.Connect(OwnAddress(), Realtime::DefaultPort, "", "test");
    ASSERT_TRUE(RunUntil([&] { return owner.Update(), owner.IsConnected(); }));
    owner.CreateRoom("Defuse-1", {}, {"test"});
    ASSERT_TRUE(RunUntil([&] { return owner.Update(), owner.InRoom(); }));

    const auto host = JoinAnothersParty();
    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    host->Send({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}});
    ASSERT_TRUE(RunUntil([] { return RoomClient::IsActive(); }));

    // The service reports the departure before the player has reached the room.
    service->Profile().Data().Set(ServiceProtocol::Profile::Lobby, nullptr);
    ServiceScreens::Lobby->RefreshLobby();
    ASSERT_TRUE(RunUntil([&] { return owner.Update(), !RoomClient::IsActive(); }));
    Frame(5);
    EXPECT_FALSE(RoomService::Client().IsConnected());
    EXPECT_FALSE(ServiceScreens::LeaveMatch);
}

TEST_F(LobbyControllerTest, PlayersWhoLostTheirConnectionJoinOnceTheirFormerPlaceIsFree) {
    Device::Current().applicationVersion = "test";
    const Realtime::Server rooms{Realtime::Server::Options{OwnAddress()}};
    const auto host = JoinAnothersParty();
    Realtime::Client owner, former;
    const auto enter = [&](Realtime::Client& client, const auto& request) {
        client.Connect(OwnAddress(), Realtime::DefaultPort, "", "test");
        ASSERT_TRUE(RunUntil([&] { return owner.Update(), client.Update(), client.IsConnected(); }));
        request();
        ASSERT_TRUE(RunUntil([&] { return owner.Update(), client.Update(), client.InRoom(); }));
    };
    enter(owner, [&] { owner.CreateRoom("Defuse-1", {.playerTimeToLive = 1000}, {"test"}); });
    former.SetUserId(service->GetLocalPlayer()->Id());
    enter(former, [&] { former.JoinRoom("Defuse-1"); });
    former.Disconnect();

    host->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    host->Send({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}});
    EXPECT_TRUE(RunUntil([&] { return owner.Update(), RoomService::Client().InRoom(); }));
}

/// The player's game has crashed in the party's private match and restarts.
class CrashTest : public LobbyControllerTest {
  protected:
    CrashTest() { Device::Current().applicationVersion = "test"; }

    void ComeBack(bool asOwner) {
        tab->Close();
        const std::string id = service->GetLocalPlayer()->Id();
        other = TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", "other");
        const auto send = [&](bool asPlayer, const JsonMap& message) {
            asPlayer ? service->Send(message) : other->Send(message);
        };
        send(asOwner, {{"kind", "createLobby"}});
        std::string lobby;
        ASSERT_TRUE(RunUntil([&] {
            lobby = store.Players().Get(std::stoi(asOwner ? id : other->id)).lobby;
            return !lobby.empty();
        }));
        send(!asOwner, {{"kind", "joinLobby"}, {"id", lobby}});
        ASSERT_TRUE(
            RunUntil([&] { return service->IsInLobby() && service->GetLobby()->Members().size() == 2; }));
        send(asOwner, {{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
        other->Send({{"kind", "enterMatch"}, {"value", "fra%Defuse-1"}});
        ASSERT_TRUE(RunUntil([&] {
            const std::string party = service->Profile().GetValue("lobby").Write();
            return !service->GetLobby()->Joinable() && party.find("Defuse-1") != std::string::npos;
        }));

        const auto enter = [&](Realtime::Client& client, const std::string& user, const auto& request) {
            client.SetUserId(user);
            client.Connect(OwnAddress(), Realtime::DefaultPort, "", "test");
            ASSERT_TRUE(RunUntil([&] { return companion.Update(), client.Update(), client.IsConnected(); }));
            request();
            ASSERT_TRUE(RunUntil([&] { return companion.Update(), client.Update(), client.InRoom(); }));
        };
        const auto properties = Realtime::MakeTable(
            {{Game::RoomProps::AccessKey, RoomAccess::Private}, {Game::RoomProps::RegionKey, "fra"}});
        enter(companion, other->id, [&] {
            companion.CreateRoom("Defuse-1", {.playerTimeToLive = 1000, .properties = properties}, {"test"});
        });
        enter(former, id, [&] { former.JoinRoom("Defuse-1"); });
        tab->Open();
    }

    /// Returns whether the player gets back into the room, which still considers them present at first.
    bool RejoinsRoom() {
        const std::uint64_t end = SteadyTime() + Realtime::RefusalPause + 500;
        return RunUntil([&] {
            if (SteadyTime() > end) former.Disconnect();
            companion.Update(), former.Update();
            return RoomService::Client().InRoom() && !RoomClient::IsActive();
        });
    }
    /// Returns whether a member who comes back gets into the party's match, and the match has begun to load.
    bool RejoinsMatch() {
        world.SetSceneReader([](const std::string& name, World& to, const std::shared_ptr<Scene>& scene) {
            if (name != SectionNames::Game) ReadSceneFile(name, to, scene);
        });
        ComeBack(false);
        return RejoinsRoom() &&
               RunUntil([&] { return companion.Update(), bool(ServiceScreens::LeaveMatch); });
    }
    /// Opens the tab as after a match, which has destroyed the menu.
    void ReopenTab() {
        Inventory::InventoryManager::InitializeInstance();
        OpenTab();
    }

    const Realtime::Server rooms{Realtime::Server::Options{OwnAddress()}};
    std::unique_ptr<TestPlayer> other;
    Realtime::Client companion, former;  // the other player's, and the player's own from before the crash
};

TEST_F(CrashTest, MembersRejoinThePartysMatchAfterACrash) {
    ASSERT_TRUE(RejoinsMatch());

    // Then the owner's game crashes, and the player leaves the match.
    other->socket.Abort();
    ASSERT_TRUE(RunUntil([&] { return !service->GetLobby()->Owner()->GetPlayInGame()->GameRoom; }));
    ReopenTab();
    EXPECT_FALSE(IsShown("Search")) << "the player is still waiting for a match that they have left";
}

TEST_F(CrashTest, MembersRejoinThePartysMatchAfterADisconnect) {
    ASSERT_TRUE(RejoinsMatch());
    const Task<> leaving = RoomClient::Leave();
    ASSERT_TRUE(RunUntil([&] { return companion.Update(), leaving.IsCompleted(); }));
    LobbyController::ForgetMatch();
    ReopenTab();
    EXPECT_TRUE(RejoinsRoom());
}

TEST_F(CrashTest, KickedMembersDoNotRejoinThePartysMatch) {
    ASSERT_TRUE(RejoinsMatch());
    const int32_t number = RoomService::Client().LocalPlayer()->ActorNumber();
    ASSERT_TRUE(RunUntil([&] { return companion.Update(), bool(companion.FindPlayer(number)); }));
    companion.CloseConnection(companion.FindPlayer(number));
    ASSERT_TRUE(RunUntil([&] { return companion.Update(), !RoomService::Client().InRoom(); }));
    LobbyController::ForgetMatch();
    ReopenTab();
    EXPECT_FALSE(IsShown("Search"));
}

TEST_F(CrashTest, OwnersRejoinThePartysMatchAfterACrash) {
    ComeBack(true);
    EXPECT_TRUE(RejoinsRoom());
}

TEST_F(CrashTest, PlayersCannotRejoinAPrivateMatchOnceTheirPartyAcceptsNewMembers) {
    ComeBack(true);
    service->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", true}});  // open to new members again
    former.Disconnect();
    const auto isOver = [&] { return companion.Update(), former.Update(), !RoomClient::IsActive(); };
    ASSERT_TRUE(RunUntil([&] { return isOver() && service->GetLobby()->Joinable(); }));
    const Task<> joining = LobbyFlow::JoinFriendGame(Skerrow::ParseGameRoom("fra%Defuse-1"));
    EXPECT_TRUE(RunUntil([&] { return isOver(), joining.IsCompleted(); }));
    EXPECT_FALSE(RoomService::Client().InRoom());
}

TEST_F(CrashTest, ThePartyDoesNotWaitIfTheMatchEndsBeforeItsOwnerRejoins) {
    ComeBack(true);
    ASSERT_TRUE(RunUntil([&] { return companion.Update(), former.Update(), RoomClient::IsActive(); }));
    other->socket.Abort();  // the other player leaves
    EXPECT_TRUE(
        RunUntil([&] { return companion.Update(), former.Update(), service->GetLobby()->Joinable(); }));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
