#include "tarnwick/service/Skerrow.h"

#include <set>

#include "engine/data/PreferenceStore.h"
#include "engine/runtime/Guid.h"
#include "engine/system/Application.h"
#include "engine/system/DateTime.h"
#include "servers/players/PlayerServer.h"
#include "servers/players/TestPlayer.h"
#include "servers/players/WebSocketServer.h"
#include "servers/store/Store.h"
#include "tarnwick/RemoveFolder.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/room/RoomAdmission.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/ServiceClock.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/SkerrInventory.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick {
namespace {

using namespace ServiceProtocol;
using Servers::TestPlayer;

/// Records what the service shows.
class TestScreens : public Component, public ServiceMenu, public ServiceLobby, public ServiceMatch {
    REFLECTED(TestScreens, Component)

  public:
    void ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) override {
        heard += "message:" + message.Message->Text + " ";
    }
    void ShowFriendRequestNotification(const Skerrow::UserRef& user) override { heard += "ask "; }
    void ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) override {
        heard += "invite ";
        lobbyId = invite->LobbyId;
    }
    void RefreshLobby() override { heard += "lobby "; }
    void OnLobbyChatMessage(const Brannic::LobbyChatMessageEventArgs& message) override {
        heard += "chat:" + message.Message.Text + " ";
    }
    void OnLobbyEvent(const Brannic::GameRoomEventArgs& room) override {
        heard += "room:" + room.GameRoom->RoomName + " ";
    }
    void OnChatMessage(const std::string& text, const Realtime::MessageInfo&, bool isForTeam) override {
        heard += (isForTeam ? "team:" : "all:") + text + " ";
    }
    void KickPlayer(const std::string& userId) override {}

    std::string heard, lobbyId;
};
FIELDS(TestScreens)

/// A game with an account. The test decides which service it connects to.
class ServiceTest : public UiTest {
  protected:
    ServiceTest() {
        Device::Current().dataFolder = folder;
        AccountCredential{"mine", "password"}.Save();
        scenes["Welcome"] = [] {};
        skerrow = SceneObject::CreateWith<Skerrow>("Skerrow");
    }
    ~ServiceTest() override { RemoveFolder(folder); }

    void Connect(int port) {
        ServiceAddress::Current().webSocketPort = port;
        skerrow->Connect();
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    Ref<Skerrow> skerrow;
};

// An attempt that fails immediately ends before the dialog that started it has closed.
TEST_F(ServiceTest, ReportsEachTimeThatTheBackendIsLost) {
    int attempts = 0;
    const std::function<void()> tryAgain = [&] {
        attempts++;
        ServiceDialogs::ShowBackendLost("Backend", tryAgain);
    };
    ServiceDialogs::ShowBackendLost("Backend", tryAgain);
    for (int pressed = 1; pressed <= 2; pressed++) {
        Frame();
        ASSERT_EQ(OpenDialogs().size(), 1u);
        Tap(CenterOf(*OpenDialogs()[0]->GetObject()->FindAllInDescendants<Button>()[0]));
        Frame(2);
        EXPECT_EQ(attempts, pressed);
    }
}

class SkerrowTest : public ServiceTest {
  protected:
    SkerrowTest() { SignIn(); }

    void SignIn() {
        Connect(server->Port());
        ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));
    }
    std::unique_ptr<TestPlayer> AddPlayer(const std::string& token) {
        return TestPlayer::SignedIn("ws://127.0.0.1:" + std::to_string(server->Port()) + "/", token);
    }

    Servers::Store store{folder / "players.sqlite"};
    std::unique_ptr<Servers::PlayerServer> server =
        std::make_unique<Servers::PlayerServer>(store, Servers::PlayerServer::Settings{.port = 0});
};

TEST_F(SkerrowTest, KnowsThePlayerAndTheirFriends) {
    const auto me = skerrow->GetLocalPlayer();
    EXPECT_EQ(me->Name().substr(0, 6), "Player");
    EXPECT_TRUE(skerrow->IsLocalPlayer(*me));
    ASSERT_EQ(skerrow->GetFriends().size(), 1u);
    const std::string iris = skerrow->GetFriends()[0]->Id();
    EXPECT_EQ(skerrow->FindFriend(iris)->Name(), "Iris");
    EXPECT_EQ(skerrow->FindFriend(iris)->Relationship(), Brannic::RelationshipStatus::Friend);
    EXPECT_FALSE(skerrow->IsFriend(me->Id()));
    EXPECT_EQ(skerrow->GetUnreadMessageCount(), 1);
    EXPECT_EQ(skerrow->GetFriendRequestCount(), 1);
    EXPECT_FALSE(skerrow->IsInLobby());
    const Json items = skerrow->Profile().GetValue(Profile::InventoryItems);
    EXPECT_EQ(Skerrow::ParseInventoryItem(items.AsList()[0].AsText())->Definition()->Id, 100);

    // A second instance destroys itself.
    const auto other = SceneObject::CreateWith<Skerrow>("Skerrow");
    Frame();
    EXPECT_FALSE(other);
    EXPECT_EQ(Skerrow::Instance(), skerrow);
}

TEST_F(SkerrowTest, RequestsPlayersAndMessages) {
    const auto found = Finish(skerrow->SearchPlayers("i", 0, 10));
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0]->Relationship(), Brannic::RelationshipStatus::Friend);
    using enum Brannic::RelationshipStatus;
    EXPECT_EQ(Finish(skerrow->GetRelationships({RequestInitiator}, 0, 10))[0]->Name(), "Marek");
    EXPECT_TRUE(Finish(skerrow->GetRelationships({Blocked, RequestInitiator}, 0, 10)).empty());

    const auto stranger = Finish(skerrow->SearchPlayers("Juno", 0, 10)).at(0);
    EXPECT_EQ(stranger->Relationship(), None);
    Finish(skerrow->SendPlayerAction(stranger->Id()));
    EXPECT_EQ(Finish(skerrow->SearchPlayers("Juno", 0, 10)).at(0)->Relationship(), RequestRecipient);

    const auto conversation = Finish(skerrow->GetConversations()).at(0);
    EXPECT_EQ(conversation->UnreadCount(), 1);
    skerrow->SendChatMessage(conversation->Key(), "100 % yes").Wait(std::chrono::milliseconds(0));
    const auto messages = Finish(skerrow->GetChatMessages(conversation->Key(), 0, 10));
    ASSERT_EQ(messages.size(), 3u);
    EXPECT_EQ(messages[0]->Text, "100 % yes");
    EXPECT_TRUE(skerrow->IsLocalPlayer(*messages[0]->Sender));
    EXPECT_EQ(skerrow->GetUnreadMessageCount(), 0);
}

TEST_F(SkerrowTest, LoadsEachPictureOnce) {
    const std::string avatar = skerrow->GetFriends()[0]->AvatarId();
    const auto first = skerrow->GetAvatarImage(avatar), second = skerrow->GetAvatarImage(avatar);
    ASSERT_TRUE(Finish(first));
    EXPECT_EQ(Finish(first), Finish(second));  // the same picture, not an equal one
    skerrow->Close();
    EXPECT_EQ(*Finish(skerrow->GetAvatarImage(avatar)), *Finish(first));
    EXPECT_FALSE(Finish(skerrow->GetAvatarImage("preferences of another kind")));
    EXPECT_TRUE(RunUntil([&] { return PreferenceStore(folder / "preferences.json").Has(avatar); }))
        << "the picture was not stored for the next start";
}

// A party member who keeps changing their picture must not fill the devices of the others.
TEST_F(SkerrowTest, KeepsOnlyTheLatestPictures) {
    const auto idOf = [](int number) { return "av" + std::to_string(1'000'000'000'000'000 + number); };
    Preferences().Set("name", "Anna");
    for (int i = 0; i < 1000; i++) Preferences().Set(idOf(i), "picture");
    const std::string avatar = skerrow->GetFriends()[0]->AvatarId();
    ASSERT_TRUE(Finish(skerrow->GetAvatarImage(avatar)));
    EXPECT_FALSE(Preferences().Has(idOf(0)) || Preferences().Has(idOf(500)));
    EXPECT_TRUE(Preferences().Has(idOf(999)) && Preferences().Has(avatar) && Preferences().Has("name"));
}

TEST_F(SkerrowTest, ShowsWhatOtherPlayersDo) {
    std::string events;
    skerrow->FriendChanged().Add([&](const Skerrow::UserRef& user) { events += user->Name() + " "; });
    skerrow->ChatMessageReceived().Add(
        [&](const Brannic::ChatMessageEventArgs& message) { events += message.Message->Text + " "; });
    SignIn();  // as after a lost connection: listeners stay subscribed
    const auto bo = AddPlayer("bo");
    const std::string me = skerrow->GetLocalPlayer()->Id();

    // Without a menu, the profile still changes, and an invitation waits.
    bo->Ask({{Key::Kind, Request::SetName}, {Key::Value, "Bodo"}});
    bo->Ask({{Key::Kind, Request::Befriend}, {Key::Id, me}});
    ASSERT_TRUE(RunUntil([&] { return skerrow->GetFriendRequestCount() == 2; }));
    bo->Ask({{Key::Kind, Request::CreateLobby}});
    bo->Ask({{Key::Kind, Request::InviteLobby}, {Key::Id, me}});
    ASSERT_TRUE(RunUntil([] { return !ServiceScreens::MissedInvites.empty(); }));

    const auto screens = SceneObject::CreateWith<TestScreens>("Screens");
    ServiceScreens::SetMenu(screens);
    EXPECT_EQ(std::exchange(screens->heard, ""), "invite ");
    ServiceScreens::Lobby = screens;
    Finish(skerrow->SendPlayerAction(bo->id));
    EXPECT_TRUE(skerrow->IsFriend(bo->id));
    bo->Ask({{Key::Kind, Request::Send}, {Key::Id, me}, {Key::Value, "hi"}});
    bo->Ask({{Key::Kind, Request::InviteLobby}, {Key::Id, me}});
    ASSERT_TRUE(RunUntil([&] { return screens->heard.ends_with("invite "); }));
    EXPECT_EQ(screens->heard, "message:hi invite ");
    EXPECT_TRUE(events.starts_with("Bodo ") && events.find("hi ") != std::string::npos) << events;

    Finish(skerrow->Request(JsonMap{{Key::Kind, Request::JoinLobby}, {Key::Id, screens->lobbyId}}));
    EXPECT_TRUE(skerrow->IsInLobby());
    EXPECT_FALSE(skerrow->IsLobbyOwner());
    EXPECT_EQ(skerrow->GetLobby()->Members().size(), 2u);
    EXPECT_EQ(skerrow->GetLobby()->Data().at(Lobby::Options), R"({"mode":"Defuse","levels":[]})");
    screens->heard.clear();
    bo->Send({{Key::Kind, Request::LobbyChat}, {Key::Value, "go"}});
    bo->Send({{Key::Kind, Request::SetLobby}, {Key::Setting, Setting::Flag}, {Key::Value, false}});
    bo->Send({{Key::Kind, Request::LobbyGame}, {Key::Game, "fra%Defuse-1"}});
    ASSERT_TRUE(RunUntil([&] { return screens->heard.find("room") != std::string::npos; }));
    // If the service sends these messages together, the party's state comes first.
    const std::set<std::string> orders{"chat:go lobby room:Defuse-1 ", "lobby chat:go room:Defuse-1 "};
    EXPECT_TRUE(orders.contains(screens->heard)) << screens->heard;
}

TEST_F(SkerrowTest, ReportsMessagesThatArrivedWhileDisconnected) {
    int unread = 0;
    skerrow->UnreadMessagesChanged().Add([&] { unread = skerrow->GetUnreadMessageCount(); });
    const std::string me = skerrow->GetLocalPlayer()->Id();
    skerrow->Close();
    AddPlayer("bo")->Ask({{Key::Kind, Request::Send}, {Key::Id, me}, {Key::Value, "hi"}});
    SignIn();
    EXPECT_EQ(unread, 2);
}

TEST_F(SkerrowTest, KeepsTheInventoryUpToDate) {
    std::string heard;
    SkerrInventory::ItemsChanged().Add([&] { heard += "items "; });
    SkerrInventory::CurrencyChanged().Add([&] { heard += "money "; });
    const size_t before = skerrow->Profile().GetValue(Profile::InventoryItems).AsList().size();
    Finish(skerrow->Request(JsonMap{{Key::Kind, Request::BuyItem}, {Key::Item, 301}, {Key::Count, 2}}));
    EXPECT_EQ(skerrow->Profile().GetValue(Profile::InventoryCurrencies).Write(), "[1000,300]");
    const Json items = skerrow->Profile().GetValue(Profile::InventoryItems);
    ASSERT_EQ(items.AsList().size(), before + 2);
    EXPECT_EQ(heard, "money money items ");

    const int crate = Skerrow::ParseInventoryItem(items.AsList().back().AsText())->Id();
    const Json answer = Finish(skerrow->Request(JsonMap{{Key::Kind, Request::OpenItem}, {Key::Item, crate}}));
    const std::string skin = answer.AsMap().At(Key::List).AsList()[0].AsMap().At(Key::Record).AsText();
    EXPECT_EQ(items.AsList().size(), before + 2);
    EXPECT_EQ(items.AsList().back().AsText(), skin);
}

TEST_F(SkerrowTest, SignsInAgainWhenTheMenuReturns) {
    Finish(skerrow->Request(JsonMap{{Key::Kind, Request::CreateLobby}}));
    skerrow->Send(
        JsonMap{{Key::Kind, Request::SetLobby}, {Key::Setting, Setting::Flag}, {Key::Value, false}});
    ASSERT_TRUE(RunUntil([&] { return !skerrow->GetLobby()->Joinable(); }));
    const auto lost = skerrow->Request(JsonMap{{Key::Kind, Request::Conversations}});
    skerrow->Connect();
    EXPECT_FALSE(skerrow->IsInLobby()) << "the previous party is still shown";
    ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));
    EXPECT_TRUE(Finish(lost).IsNull());  // requests that can no longer be answered end
    EXPECT_TRUE(skerrow->GetLobby()->Joinable());

    // A different account uses a new connection.
    const std::string me = skerrow->GetLocalPlayer()->Id();
    AccountCredential{"other", "password"}.Save();
    SignIn();
    EXPECT_NE(skerrow->GetLocalPlayer()->Id(), me);
    EXPECT_TRUE(OpenDialogs().empty());
}

TEST_F(SkerrowTest, ReturnsToTheDevicesOwnAccountWhenAnotherIsRefused) {
    const AccountCredential mine = *AccountCredential::Load();
    mine.SaveAsOwn();
    AddPlayer("other");
    AccountCredential{"other", "wrong"}.Save();
    skerrow->Connect();
    ASSERT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); }));
    EXPECT_EQ(AccountCredential::Load(), mine);
    SignIn();
}

TEST_F(SkerrowTest, AWrongClockKeepsNobodyOut) {
    constexpr std::int64_t hour = 3'600'000, year = 8766 * hour;
    const std::int64_t now = DateTime::Now();
    for (const std::int64_t error : {-30 * year, -hour, 26 * hour, 5 * year}) {
        DateTime::SetNow(now + error);
        skerrow->Close();
        SignIn();
        // The times of messages are converted to the device's clock.
        const auto conversations = Finish(skerrow->GetConversations());
        EXPECT_NEAR(double(conversations.at(0)->Time() - DateTime::Now()), 0, double(hour));
        // The player may correct the clock in the meantime.
        DateTime::SetNow(now);
        EXPECT_FALSE(Finish(skerrow->GetConversations()).empty());
    }
    EXPECT_TRUE(OpenDialogs().empty());
}

TEST_F(SkerrowTest, AsksWhetherThePlayerMayStayInARoom) {
    const auto answer = RoomAdmission::Current()->Ask(skerrow->GetLocalPlayer()->Id(), "Defuse-1");
    EXPECT_EQ(Finish(answer), 0);
    server.reset();
    RunUntil([&] { return !OpenDialogs().empty(); });
    EXPECT_EQ(Finish(RoomAdmission::Current()->Ask("id", "Defuse-1")), std::nullopt);
}

TEST_F(SkerrowTest, StartsOverAfterALostConnectionUnlessInAMatch) {
    const auto waiting = skerrow->Request(JsonMap{{Key::Kind, Request::Conversations}});
    ServiceScreens::LeaveMatch = [](const std::string&) {};
    server.reset();
    ASSERT_TRUE(RunUntil([&] { return !skerrow->IsConnected(); }));
    Finish(waiting);
    Frame(5);
    EXPECT_TRUE(OpenDialogs().empty());

    ServiceScreens::LeaveMatch = nullptr;
    skerrow->Connect();
    ASSERT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); }));
    Frame();
    Tap(CenterOf(*OpenDialogs()[0]->GetObject()->FindAllInDescendants<Button>()[0]));
    Frame(2);
    EXPECT_TRUE(Scene::IsLoaded("Welcome"));
    EXPECT_TRUE(skerrow);  // the object survives
}

TEST_F(SkerrowTest, TheReasonForLeavingAMatchStaysInFront) {
    ServiceDialogs::ShowMatchEnd("The match stood still");
    const Ref<Dialog> why = OpenDialogs().at(0);
    server.reset();
    ASSERT_TRUE(RunUntil([&] { return OpenDialogs().size() == 2; }));
    Frame(2);
    Tap(CenterOf(*why->GetObject()->FindAllInDescendants<Button>()[0]));
    Frame(2);
    EXPECT_FALSE(why);
    EXPECT_EQ(OpenDialogs().size(), 1u);
    EXPECT_FALSE(Scene::IsLoaded("Welcome"));
}

TEST_F(SkerrowTest, TheUpdateNoticeAlsoOpensItsPageAfterAMatch) {
    const auto pressOk = [&] {
        Frame(2);
        Tap(CenterOf(*OpenDialogs().at(0)->GetObject()->FindAllInDescendants<Button>()[0]));
        Frame(3);
    };
    std::string reason;
    ServiceScreens::LeaveMatch = [&](const std::string& why) { reason = why; };
    ServiceDialogs::ShowErrorDialog(int32_t(ServiceProtocol::Alert::UpdateNeeded));
    ServiceScreens::LeaveMatch = nullptr;
    ServiceDialogs::ShowMatchEnd("The match stood still");
    pressOk();
    EXPECT_EQ(Application::OpenedAddresses().size(), 0u);
    ServiceDialogs::ShowMatchEnd(reason + "\n\nRewards follow");
    pressOk();
    EXPECT_EQ(Application::OpenedAddresses().size(), 1u);
    setenv("PATH", "/nowhere", 1);  // nothing there opens a page
    Application::SetHasBrowser(true);
    ServiceDialogs::ShowErrorDialog(int32_t(ServiceProtocol::Alert::UpdateNeeded));
    pressOk();
    EXPECT_EQ(Application::OpenedAddresses().size(), 2u);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    EXPECT_TRUE(Scene::IsLoaded("Welcome")) << "the player is stuck after the notice";
}

TEST_F(SkerrowTest, ASearchContinuesAfterAShortDisconnect) {
    ServiceScreens::Search = SceneObject::CreateWith<View>("Search");
    const std::string me = skerrow->GetLocalPlayer()->Id();
    server.reset();
    ASSERT_TRUE(RunUntil([&] { return !skerrow->IsConnected(); }));
    EXPECT_EQ(skerrow->GetLocalPlayer()->Id(), me) << "the menu no longer shows the player";
    server = std::make_unique<Servers::PlayerServer>(store, Servers::PlayerServer::Settings{.port = 0});
    ServiceAddress::Current().webSocketPort = server->Port();
    const auto isAnswered = [&] {
        return !Finish(skerrow->Request(JsonMap{{Key::Kind, Request::Conversations}})).IsNull();
    };
    EXPECT_TRUE(RunUntil(isAnswered));
    EXPECT_TRUE(OpenDialogs().empty());

    ServiceScreens::Search->Hide();
    server.reset();
    EXPECT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); }));
}

TEST_F(SkerrowTest, ReportsDuringASearchThatTheServiceHasLostTheParty) {
    Finish(skerrow->Request(JsonMap{{Key::Kind, Request::CreateLobby}}));
    ServiceScreens::Search = SceneObject::CreateWith<View>("Search");
    server.reset();
    ASSERT_TRUE(RunUntil([&] { return !skerrow->IsConnected(); }));
    EXPECT_TRUE(skerrow->IsInLobby()) << "the disconnect ended the party's search";
    server = std::make_unique<Servers::PlayerServer>(store, Servers::PlayerServer::Settings{.port = 0});
    ServiceAddress::Current().webSocketPort = server->Port();
    ASSERT_TRUE(RunUntil([&] { return !skerrow->IsInLobby(); }));
    ASSERT_EQ(OpenDialogs().size(), 1u);
    EXPECT_EQ(OpenDialogs()[0]->Title(), *LocalizationTerms::Service::Text2());
}

// --- Rewards for a match ---

/// The player is in a match whose room the room service knows.
class MatchClaimsTest : public SkerrowTest {
  protected:
    MatchClaimsTest() {
        server = std::make_unique<Servers::PlayerServer>(
            store, Servers::PlayerServer::Settings{
                       .port = 0, .isInRoom = [](const std::string&, Servers::AccountId) { return true; }});
        ServiceScreens::LeaveMatch = [this](const std::string& why) { reason = why; };
        skerrow->Close();
        SignIn();
        me = std::stoll(skerrow->GetLocalPlayer()->Id());
        MatchClaims::EnterMatch("fra%A");
    }
    static Task<Json> ClaimExperience() {
        return MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchXp}, {Key::Experience, 500}});
    }
    int Experience() { return store.Accounts().Find(me)->experience; }

    Servers::AccountId me = 0;
    std::string reason;  // to leave the match
};

TEST_F(MatchClaimsTest, WaitForTheNextLogin) {
    const auto claimDrop = [&](int number) {
        return MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchDrop}, {Key::Number, number}});
    };
    EXPECT_FALSE(Finish(claimDrop(1)).IsNull());
    const auto onItsWay = claimDrop(2);
    skerrow->Close();
    const auto experience = ClaimExperience();
    Frame(5);
    EXPECT_FALSE(onItsWay.IsCompleted() || experience.IsCompleted());
    EXPECT_TRUE(MatchClaims::HasPending());

    SignIn();
    MatchClaims::EnterMatch("fra%B");
    const Json drop = Finish(onItsWay);
    EXPECT_TRUE(drop.AsMap().Contains(Key::Record) || drop.AsMap().Contains(Key::Coins)) << drop.Write();
    Finish(experience);
    EXPECT_EQ(Experience(), 500);
    EXPECT_FALSE(MatchClaims::HasPending());
}

TEST_F(MatchClaimsTest, WaitWhileAnotherDeviceIsSignedIn) {
    const auto elsewhere = AddPlayer("mine");
    ASSERT_TRUE(RunUntil([&] { return !reason.empty(); }));
    const auto experience = ClaimExperience();
    EXPECT_TRUE(MatchClaims::HasPending());
    SignIn();
    Finish(experience);
    EXPECT_EQ(Experience(), 500);
}

TEST_F(MatchClaimsTest, SurviveTheEndOfTheGame) {
    const auto isKept = [&] { return PreferenceStore(folder / "earned.json").Has(std::to_string(me)); };
    skerrow->Close();
    const auto experience = ClaimExperience();
    EXPECT_TRUE(isKept());

    // Signing in with another account removes the claims from memory, as a restart would.
    AccountCredential{"other", "password"}.Save();
    SignIn();
    EXPECT_TRUE(Finish(experience).IsNull());
    AccountCredential{"mine", "password"}.Save();
    SignIn();
    EXPECT_TRUE(RunUntil([&] { return Experience() == 500 && !isKept(); }));
}

TEST_F(MatchClaimsTest, CountForAMatchThatStartedWithoutTheService) {
    skerrow->Close();
    MatchClaims::EnterMatch("fra%B");
    SignIn();  // the match does not call EnterMatch again
    EXPECT_TRUE(RunUntil([&] { return store.Players().Get(me).match == "fra%B"; }));
    Finish(ClaimExperience());
    EXPECT_EQ(Experience(), 500);
}

TEST_F(MatchClaimsTest, ReportThatNothingWasStored) {
    const auto tooMuch =
        MatchClaims::Claim(JsonMap{{Key::Kind, Request::MatchXp}, {Key::Experience, 1'000'000}});
    EXPECT_TRUE(Finish(tooMuch).IsNull());
    EXPECT_EQ(OpenDialogs().size(), 1u);
    EXPECT_EQ(Experience(), 0);
}

// --- A scripted service ---

/// A service that sends what the test wants.
class ScriptedServiceTest : public ServiceTest, public Servers::WebSocketServer::Handler {
  protected:
    ScriptedServiceTest() : server({.certificate = {}, .key = {}, .files = {}}, *this) {
        server.Start();
        Connect(server.Port());
    }
    ~ScriptedServiceTest() override { server.Stop(); }

    void OnOpened(int64_t id, const std::string&, const std::string&) override { client = id; }
    void OnText(int64_t, std::string text) override { ++received; }
    void OnClosed(int64_t) override {}

    void Say(std::string text) {
        ASSERT_TRUE(RunUntil([&] { return received > 0; }));
        server.Post([this, text] { server.Send(client, text); });
    }
    static std::string FrameOf(const Json& message) {
        return "<" + Fudge("mine", ServiceClock::Now() / 1000).EncodeForGame(message) + ">";
    }
    static Json ProfileWith(const JsonMap& entries) {
        JsonMap profile{{Key::Kind, "main_profile"}};
        for (const auto& [key, value] : entries) profile.Set(key, value);
        return profile;
    }

    std::atomic<int> received = 0;
    std::atomic<int64_t> client = 0;
    Servers::WebSocketServer server;
};

TEST_F(ScriptedServiceTest, AcceptsLongMessagesAndSurvivesBadOnes) {
    ASSERT_TRUE(RunUntil([&] { return skerrow->IsConnected(); }));
    skerrow->Send(JsonMap{{Key::Kind, Request::LeaveLobby}});  // too early
    const std::string name(300'000, 'n');
    Say("<not a message>");
    Say(FrameOf(JsonList{1}));
    // A change that was sent before the login does not count as the profile.
    Say(FrameOf(ProfileWith({{Profile::Messages, 1}})));
    Say(FrameOf(JsonMap{{Key::Kind, Kind::Batch},
                        {"0", JsonMap{{Key::Kind, "main_notice"}}},  // fails
                        {"x", JsonMap{{Key::Kind, "main_config"}}},
                        {"1", ProfileWith({{Profile::Id, "1"}, {Profile::Name, name}})}}));
    ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));
    EXPECT_EQ(skerrow->Profile().GetValue(Profile::Name).AsText(), name);
    EXPECT_FALSE(skerrow->ConfigProfile().IsLoaded());
    EXPECT_EQ(Journal::TakeErrors().size(), 4u);
}

TEST_F(ScriptedServiceTest, UnderstandsTheOldAndTheNewKeyDuringAChange) {
    constexpr std::int64_t change = 1'800'000'000'000, minute = 60'000;  // ms
    const auto unread = [](int count) {
        return ProfileWith({{Profile::Id, "1"}, {Profile::Messages, count}});
    };
    ASSERT_TRUE(RunUntil([&] { return received > 0; }));  // the game sets its clock before its login
    ServiceClock::Set(change - minute);
    const std::string late = FrameOf(unread(2));
    Say(FrameOf(unread(1)));
    ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));

    ServiceClock::Set(change + minute);
    Say(late);  // the service has received nothing with the new key yet
    EXPECT_TRUE(RunUntil([&] { return skerrow->GetUnreadMessageCount() == 2; }));
    skerrow->Send(JsonMap{{Key::Kind, Request::LeaveLobby}});
    Say(FrameOf(unread(3)));
    EXPECT_TRUE(RunUntil([&] { return skerrow->GetUnreadMessageCount() == 3; }));
}

TEST_F(ScriptedServiceTest, ShowsEachNoticeOnce) {
    ASSERT_TRUE(RunUntil([&] { return received > 0; }));
    JsonMap notices{{Key::Kind, Kind::Batch}};
    for (int i = 0; i < 20; i++) {
        notices.Set(std::to_string(i), JsonMap{{Key::Kind, "main_notice"}, {Key::Number, 6 + i % 2}});
    }
    Say(FrameOf(notices));
    ASSERT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); }));
    EXPECT_EQ(OpenDialogs().size(), 2u);
    for (const Ref<Dialog>& dialog : OpenDialogs()) dialog->Hide();
    Frame();
    Say(FrameOf(notices));  // later, they are shown again
    EXPECT_TRUE(RunUntil([&] { return OpenDialogs().size() == 2; }));
}

TEST_F(ScriptedServiceTest, QuitsAfterTheMaintenanceNotice) {
    Say("0");
    ASSERT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); }));
    EXPECT_TRUE(skerrow->IsConnected());
    Frame();
    Tap(CenterOf(*OpenDialogs()[0]->GetObject()->FindAllInDescendants<Button>()[0]));
    EXPECT_TRUE(Application::IsQuitting());
}

TEST_F(ScriptedServiceTest, GivesUpOnAServiceThatNeverAnswers) {
    Say(FrameOf(ProfileWith({{Profile::Id, "1"}})));
    ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));
    Skerrow::Timeouts = {.login = std::chrono::milliseconds(200), .answer = std::chrono::milliseconds(100)};
    EXPECT_TRUE(Finish(skerrow->Request(JsonMap{{Key::Kind, Request::Conversations}})).IsNull());
    EXPECT_TRUE(skerrow->IsConnected());
    skerrow->Connect();
    EXPECT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); }));
}

TEST_F(ScriptedServiceTest, AnswersCanStillBeReadAfterAPhoneCall) {
    Say(FrameOf(ProfileWith({{Profile::Id, "1"}})));
    ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));
    Skerrow::Timeouts.answer = std::chrono::milliseconds(100);
    const auto answer = skerrow->Request(JsonMap{{Key::Kind, Request::Conversations}});
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    Frame(1, 20);
    EXPECT_FALSE(answer.IsCompleted());
}

TEST_F(ScriptedServiceTest, DoesNotReportAPurchaseAsFailedWhileItMayStillHappen) {
    Say(FrameOf(ProfileWith({{Profile::Id, "1"}})));
    ASSERT_TRUE(RunUntil([&] { return skerrow->Profile().IsLoaded(); }));
    Skerrow::Timeouts.answer = std::chrono::milliseconds(100);
    const auto purchase =
        skerrow->Request(JsonMap{{Key::Kind, Request::BuyItem}, {Key::Item, 401}, {Key::Count, 1}});
    ASSERT_TRUE(RunUntil([&] { return purchase.IsCompleted(); }));
    EXPECT_TRUE(purchase.IsCancelled());
    EXPECT_FALSE(skerrow->IsConnected());
    EXPECT_TRUE(RunUntil([&] { return !OpenDialogs().empty(); })) << "no dialog leads back to the start";
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
