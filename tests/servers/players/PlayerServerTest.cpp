#include "servers/players/PlayerServer.h"

#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <ranges>

#include "engine/data/Files.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "servers/players/TestPlayer.h"
#include "servers/store/Store.h"

namespace Servers {
namespace {

using namespace std::chrono_literals;

class PlayerServerTest : public testing::Test {
  protected:
    /// Checking several wrong passwords can take longer than the default time limit.
    explicit PlayerServerTest(PlayerServer::Settings settings = {.timeToSignIn = 1min})
        : server(store, ForTest(settings)) {}
    ~PlayerServerTest() override { std::filesystem::remove_all(folder); }

    static PlayerServer::Settings ForTest(PlayerServer::Settings settings) {
        settings.port = 0;
        settings.seed = 1;
        return settings;
    }
    std::string Address() const { return "ws://127.0.0.1:" + std::to_string(server.Port()) + "/"; }
    std::unique_ptr<TestPlayer> SignIn(const std::string& token) {
        return TestPlayer::SignedIn(Address(), token);
    }

    static Json Field(const Json& message, const std::string& path) {
        return TestPlayer::Field(message, path);
    }
    static std::string Text(const Json& message, const std::string& path) {
        const Json value = Field(message, path);
        return value.IsText() ? value.AsText() : value.Write();
    }
    /// Returns a field of a player's record: "1;100…;Name;…".
    static std::string RecordField(const std::string& record, size_t place) {
        return Engine::Split(record, ";")[place];
    }

    /// Gives a player as many items and friends as they may have.
    void FillAll(AccountId player) {
        Transaction change(store);
        while (store.Items().Count(player) < 2000) store.Items().Add(player, 401);
        for (int i = 1; i < 200; ++i) {
            const std::string login = std::to_string(i) + "\n0f8fad5b-d9cb-469f-a165-70867728950e";
            const AccountId other = store.Accounts().SignIn(login).value();
            store.Relations().Ask(other, player);
            store.Relations().Ask(player, other);
        }
        change.Commit();
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store{folder / "players.sqlite"};
    PlayerServer server;
};

}  // namespace

// --- Signing in ---

TEST_F(PlayerServerTest, SendsTheConfigurationAndThenTheWholeProfile) {
    TestPlayer player(Address(), "new");
    player.socket.SendAsync("new\npassword").Wait();
    const Json configuration = player.Next("main_config");
    EXPECT_EQ(Field(configuration, "definitions").AsList().size(), 39u);
    EXPECT_EQ(Text(configuration, "banner"),
              "http://127.0.0.1:" + std::to_string(server.Port()) + "/banner.jpg");

    const Json profile = player.Next("main_profile");
    EXPECT_EQ(Text(profile, "name").substr(0, 6), "Player");
    EXPECT_EQ(Text(profile, "inventory/currencies"), "[1000,500]");
    EXPECT_EQ(Field(profile, "inventory/list").AsList().size(), 15u);
    EXPECT_EQ(Field(profile, "friends").AsList().size(), 1u);
    EXPECT_EQ(Text(profile, "messages"), "1");
    EXPECT_EQ(Text(profile, "requests"), "1");
    EXPECT_TRUE(Field(profile, "lobby").IsNull());
}

TEST_F(PlayerServerTest, DisconnectsAfterFiveWrongPasswords) {
    SignIn("known");
    TestPlayer player(Address(), "known");
    for (int i = 0; i < 5; ++i) {
        player.socket.SendAsync("known\nwrong").Wait();
        EXPECT_EQ(player.NextFrame(), "1");
    }
    EXPECT_FALSE(player.NextFrame());
}

TEST_F(PlayerServerTest, AcceptsTheRightPasswordAfterAWrongOne) {
    SignIn("known");
    TestPlayer player(Address(), "known");
    player.socket.SendAsync("known\nwrong").Wait();
    EXPECT_EQ(player.NextFrame(), "1");
    player.SignIn();
    EXPECT_EQ(player.TakePushedKinds(), "");
}

TEST_F(PlayerServerTest, AnswersQuestionsAboutAccountsWithoutCreatingAny) {
    SignIn("known");
    const auto ask = [&](const std::string& login) {
        TestPlayer player(Address(), "");
        player.socket.SendAsync("\n" + login).Wait();
        const auto again = player.socket.SendAsync("\n" + login);  // may be too late to be sent at all
        const auto answer = player.NextFrame();
        EXPECT_FALSE(player.NextFrame()) << "a second question was answered";
        return answer;
    };
    EXPECT_EQ(ask("known\npassword"), "11");
    EXPECT_EQ(ask("known\nwrong"), "1");
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ask("nobody\npassword"), "10");
}

TEST_F(PlayerServerTest, TheNewestConnectionTakesOverThePlayer) {
    const auto first = SignIn("same");
    const auto second = SignIn("same");
    EXPECT_EQ(first->id, second->id);
    EXPECT_EQ(first->NextFrame(), "3");
    // The older connection receives nothing more, and its requests are ignored. But it may sign in again.
    first->Send({{"kind", "buyItem"}, {"item", 401}, {"count", 1}});
    first->Send({{"kind", "login"}, {"login", "same\npassword"}});
    const Json profile = first->Next("main_profile");
    EXPECT_EQ(Text(profile, "id"), second->id);
    EXPECT_EQ(Text(profile, "inventory/currencies"), "[1000,500]");
    EXPECT_EQ(second->NextFrame(), "3");
}

TEST_F(PlayerServerTest, DisconnectsPlayersWhomItCannotSignIn) {
    Database(folder / "players.sqlite").RunScript("ALTER TABLE accounts RENAME TO lost");
    TestPlayer player(Address(), "token");
    player.socket.SendAsync("token\npassword").Wait();
    EXPECT_FALSE(player.NextFrame());
}

TEST(PlayerServer, SaysWhenItIsClosed) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store(folder / "players.sqlite");
    const PlayerServer server(
        store, {.port = 0, .refusal = Vornhelm::Tarnwick::ServiceProtocol::Alert::Maintenance});
    TestPlayer player("ws://127.0.0.1:" + std::to_string(server.Port()) + "/", "token");
    player.socket.SendAsync("token\npassword").Wait();
    EXPECT_EQ(player.NextFrame(), "0");
    std::filesystem::remove_all(folder);
}

TEST(PlayerServer, RequiresEncryptionForOtherMachines) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store(folder / "players.sqlite");
    EXPECT_THROW(PlayerServer(store, {.host = "0.0.0.0", .port = 0}), Engine::ArgumentError);

    const std::string files = folder.string() + "/";
    const std::string command =
        "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=game -addext "
        "subjectAltName=DNS:localhost -keyout " +
        files + "key -out " + files + "certificate 2>/dev/null";
    ASSERT_EQ(std::system(command.c_str()), 0);
    try {
        PlayerServer(store, {.port = 0, .certificate = files + "certificate", .key = files + "missing"});
        ADD_FAILURE() << "a missing key was accepted";
    } catch (const Engine::InvalidOperationError& error) {
        EXPECT_NE(error.Message().find(files + "missing"), std::string::npos) << error.Message();
    }
    setenv("SSL_CERT_FILE", (files + "certificate").c_str(), 1);
    const PlayerServer server(
        store, {.host = "0.0.0.0", .port = 0, .certificate = files + "certificate", .key = files + "key"});
    const std::string place = "localhost:" + std::to_string(server.Port()) + "/";
    EXPECT_FALSE(TestPlayer::SignedIn("wss://" + place, "token")->id.empty());
    EXPECT_THROW(TestPlayer("ws://" + place, "token"), Engine::WebSocketError);
    std::filesystem::remove_all(folder);
}

// --- Players and messages ---

TEST_F(PlayerServerTest, PlayersCannotKeepChangingTheirPicture) {
    const auto ann = SignIn("ann"), bo = SignIn("bo");
    ann->Ask({{"kind", "befriend"}, {"id", bo->id}});
    bo->Ask({{"kind", "befriend"}, {"id", ann->id}});
    ann->TakePushedKinds();
    const std::string picture = Engine::ToBase64(*Engine::ReadFile("assets/Services/Iris.jpg"));
    for (int i = 0; i < 10; ++i) bo->Ask({{"kind", "setAvatar"}, {"value", picture}});
    const std::string heard = ann->TakePushedKinds();
    EXPECT_LE(std::ranges::distance(std::views::split(heard, std::string_view("friends_update"))), 6);
}

TEST_F(PlayerServerTest, FrequentChangesAreOnlyReportedNowAndThen) {
    const auto ann = SignIn("ann"), bo = SignIn("bo");
    ann->Ask({{"kind", "befriend"}, {"id", bo->id}});
    bo->Ask({{"kind", "befriend"}, {"id", ann->id}});
    ann->TakePushedKinds();
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 50; ++i) {
        bo->Send({{"kind", "enterMatch"}, {"value", "fra%" + std::to_string(i)}});
    }
    bo->TakePushedKinds();
    const std::string heard = ann->TakePushedKinds();
    // Ann hears of them about ten times per second, and with the answers to her own requests.
    const auto most = (std::chrono::steady_clock::now() - start) / 100ms + 15;
    EXPECT_LE(std::ranges::distance(std::views::split(heard, std::string_view("friends_update"))), most);
    EXPECT_TRUE(Text(ann->Ask({{"kind", "search"}, {"query", bo->id}, {"page", 0}, {"size", 1}}), "list")
                    .ends_with(";fra%49\"]"));
}

TEST_F(PlayerServerTest, BringsFriendsTogether) {
    const auto ann = SignIn("ann"), bo = SignIn("bo");
    ann->Ask({{"kind", "befriend"}, {"id", bo->id}});
    EXPECT_EQ(RecordField(Text(bo->Next("friends_ask"), "friend"), 1), ann->id);
    EXPECT_EQ(Text(bo->Ask({{"kind", "relations"}, {"relation", 4}, {"page", 0}, {"size", 1}}), "list"),
              "[\"1;" + ann->id + ";" + Text(ann->profile, "name") + ";;;\"]");

    // A friend request to somebody who has already sent one accepts it.
    ann->TakePushedKinds();
    bo->Ask({{"kind", "befriend"}, {"id", ann->id}});
    EXPECT_EQ(RecordField(Text(ann->Next("friends_update"), "friend"), 1), bo->id);

    // Friends are notified of each other's new names and see where the other one plays.
    bo->Ask({{"kind", "setName"}, {"value", "Bodo"}});
    EXPECT_EQ(RecordField(Text(ann->Next("friends_update"), "friend"), 2), "Bodo");
    bo->Send({{"kind", "enterMatch"}, {"value", "fra%Defuse-1"}});
    EXPECT_EQ(RecordField(Text(ann->Next("friends_update"), "friend"), 5), "fra%Defuse-1");
    bo->socket.Abort();
    EXPECT_EQ(RecordField(Text(ann->Next("friends_update"), "friend"), 0), "0");

    ann->Ask({{"kind", "unfriend"}, {"id", bo->id}});
    EXPECT_TRUE(Field(ann->Next("friends_update"), "removed").AsBool());
}

TEST_F(PlayerServerTest, DeliversMessagesAndStoresThemBeforeTheAnswer) {
    const auto ann = SignIn("ann"), bo = SignIn("bo");
    ann->Ask({{"kind", "send"}, {"id", bo->id}, {"value", "100 % sure; 🎯"}});
    const auto stored =
        Store(folder / "players.sqlite").Messages().History(std::stoll(bo->id), std::stoll(ann->id), 0, 9);
    ASSERT_EQ(stored.size(), 1u);
    EXPECT_EQ(stored[0].text, "100 % sure; 🎯");

    EXPECT_EQ(Text(bo->Next("main_profile"), "messages"), "2");  // new players have one unread message
    EXPECT_NE(Text(bo->Next("notification_message"), "message").find("%100 % sure; 🎯%"), std::string::npos);
    const Json conversations = Field(bo->Ask({{"kind", "conversations"}}), "conversations");
    EXPECT_TRUE(conversations.AsList()[0].AsText().ends_with("#1"));

    bo->Ask({{"kind", "history"}, {"id", ann->id}, {"page", 0}, {"size", 20}});
    EXPECT_EQ(Text(bo->Next("main_profile"), "messages"), "1");

    // Messages from blocked players do not arrive.
    store.Relations().Block(std::stoll(bo->id), std::stoll(ann->id));
    bo->TakePushedKinds();
    ann->Ask({{"kind", "send"}, {"id", bo->id}, {"value", "hello?"}});
    EXPECT_EQ(bo->TakePushedKinds(), "");
}

TEST_F(PlayerServerTest, SendsANoticeWhenItRefusesARequest) {
    const auto player = SignIn("a");
    const auto notice = [&](JsonMap message) {
        player->Ask(std::move(message));
        return Text(player->Next("main_notice"), "number");
    };
    EXPECT_EQ(notice({{"kind", "setName"}, {"value", "Iris"}}), "3");
    EXPECT_EQ(notice({{"kind", "setAvatar"}, {"value", "bm8gcGljdHVyZQ=="}}), "4");
    EXPECT_EQ(notice({{"kind", "inviteLobby"}, {"id", "9999998"}}), "5");
    EXPECT_EQ(notice({{"kind", "buyItem"}, {"item", 301}, {"count", 6}}), "1");
    EXPECT_EQ(notice({{"kind", "buyItem"}, {"item", 45002}, {"count", 1}}), "2");

    FillAll(std::stoll(player->id));
    player->TakePushedKinds();
    EXPECT_EQ(notice({{"kind", "buyItem"}, {"item", 401}, {"count", 1}}), "9");
    EXPECT_EQ(notice({{"kind", "befriend"}, {"id", "9999999"}}), "7");
}

// --- Lobbies ---

TEST_F(PlayerServerTest, KeepsAPartyTogether) {
    const auto ann = SignIn("ann"), bo = SignIn("bo");
    ann->Ask({{"kind", "createLobby"}});
    const Json lobby = Field(ann->Next("lobby_update"), "lobby");
    EXPECT_EQ(Text(lobby, "owner"), ann->id);
    EXPECT_EQ(Text(lobby, "data/options"), R"({"mode":"Defuse","levels":[]})");
    EXPECT_EQ(Text(lobby, "data/badge" + ann->id), "100");

    ann->Send({{"kind", "setLobby"}, {"setting", "setting"}, {"value", 0}});
    ann->Ask({{"kind", "inviteLobby"}, {"id", bo->id}});
    const std::string id = Text(bo->Next("lobby_invite"), "id");
    EXPECT_EQ(bo->Ask({{"kind", "joinLobby"}, {"id", id}}).AsMap().Find("error"), nullptr);
    EXPECT_EQ(Field(bo->Next("lobby_update"), "lobby/members").AsList().size(), 2u);

    bo->Send({{"kind", "lobbyChat"}, {"value", "ready"}});
    EXPECT_EQ(Text(ann->Next("lobby_chat"), "sender"), bo->id);

    // Only the owner may start a match, and only during a search.
    bo->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    ann->Send({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}});
    ann->TakePushedKinds();
    bo->TakePushedKinds();
    ann->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    ann->Send({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}});
    EXPECT_EQ(Text(bo->Next("lobby_update"), "lobby/flag"), "0");
    EXPECT_EQ(Text(bo->Next("lobby_game"), "game"), "fra%Defuse-1");

    // Back in the menu, the owner signs in again, which makes the party idle.
    ann->Send({{"kind", "login"}, {"login", "ann\npassword"}});
    EXPECT_EQ(Text(bo->Next("lobby_update"), "lobby/flag"), "1");

    ann->Ask({{"kind", "leaveLobby"}});
    EXPECT_EQ(Text(bo->Next("lobby_update"), "lobby/owner"), bo->id);
}

TEST_F(PlayerServerTest, WhenTheOwnerLeavesASearchEndsButAMatchContinues) {
    for (const bool isHeirInMatch : {false, true}) {
        const auto ann = SignIn("ann"), bo = SignIn("bo");
        ann->Ask({{"kind", "createLobby"}});
        bo->Ask({{"kind", "joinLobby"}, {"id", store.Players().Get(std::stoll(ann->id)).lobby}});
        ann->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
        if (isHeirInMatch) bo->Ask({{"kind", "enterMatch"}, {"value", "fra%Defuse-1"}});
        ann->Ask({{"kind", "leaveLobby"}});
        Json lobby;
        do {
            lobby = Field(bo->Next("lobby_update"), "lobby");
        } while (Text(lobby, "owner") != bo->id);
        EXPECT_EQ(Text(lobby, "flag"), isHeirInMatch ? "0" : "1");
        bo->Ask({{"kind", "leaveLobby"}});
    }
}

namespace {
/// Ann leads a party with Bo, and is searching for a match.
class SearchingPartyTest : public PlayerServerTest {
  protected:
    explicit SearchingPartyTest(PlayerServer::Settings settings = {}) : PlayerServerTest(settings) {
        ann->Ask({{"kind", "createLobby"}});
        bo->Ask({{"kind", "joinLobby"}, {"id", store.Players().Get(std::stoll(ann->id)).lobby}});
        ann->Ask({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
        bo->TakePushedKinds();
    }
    std::unique_ptr<TestPlayer> ann = SignIn("ann"), bo = SignIn("bo");
};
class ImpatientPartyTest : public SearchingPartyTest {
  protected:
    ImpatientPartyTest() : SearchingPartyTest({.searchTimeout = 100ms}) {}
};
}  // namespace

TEST_F(SearchingPartyTest, ContinuesIfItsOwnerIsBackAtOnce) {
    ann->socket.Abort();
    EXPECT_EQ(Text(bo->Next("lobby_update"), "lobby/flag"), "0");
    ann = SignIn("ann");
    EXPECT_EQ(Text(ann->profile, "lobby/flag"), "0");
    EXPECT_EQ(Text(bo->Next("lobby_update"), "lobby/flag"), "0");
    EXPECT_FALSE(ann->Ask({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}}).AsMap().Contains("failed"));
    EXPECT_EQ(Text(bo->Next("lobby_game"), "game"), "fra%Defuse-1");
}

TEST_F(ImpatientPartyTest, BecomesIdleIfItsOwnerStaysAway) {
    ann->socket.Abort();
    while (Text(bo->Next("lobby_update"), "lobby/flag") != "1") {
    }
    // A room that the owner's game has found in the meantime comes too late.
    ann = SignIn("ann");
    EXPECT_TRUE(ann->Ask({{"kind", "lobbyGame"}, {"game", "fra%Defuse-1"}}).AsMap().Contains("failed"));
}

TEST_F(PlayerServerTest, ChecksWhoMayJoinALobby) {
    const auto owner = SignIn("owner"), guest = SignIn("guest"), other = SignIn("other");
    owner->Ask({{"kind", "createLobby"}});
    const auto id = store.Players().Get(std::stoll(owner->id)).lobby;
    const auto join = [&](TestPlayer& player) {
        const Json answer = player.Ask({{"kind", "joinLobby"}, {"id", id}});
        const Json* const error = answer.AsMap().Find("error");
        return error ? int(error->AsInt64()) : -1;
    };
    owner->Send({{"kind", "setLobby"}, {"setting", "setting"}, {"value", 1}});
    owner->TakePushedKinds();
    EXPECT_EQ(join(*guest), 2) << "a stranger could join a lobby for friends";
    store.Relations().Ask(std::stoll(owner->id), std::stoll(guest->id));
    store.Relations().Ask(std::stoll(guest->id), std::stoll(owner->id));
    EXPECT_EQ(join(*guest), -1);

    owner->Ask({{"kind", "kickLobby"}, {"id", guest->id}});
    guest->Ask({{"kind", "kickLobby"}, {"id", owner->id}});
    EXPECT_TRUE(Field(guest->Next("lobby_update"), "lobby").IsMap());
    EXPECT_TRUE(Field(guest->Next("lobby_update"), "lobby").IsNull());
    EXPECT_EQ(join(*guest), 2) << "a kicked player could join again";

    owner->Send({{"kind", "setLobby"}, {"setting", "setting"}, {"value", 2}});
    owner->TakePushedKinds();
    for (const char* const token : {"1", "2", "3"}) EXPECT_EQ(join(*SignIn(token)), -1);
    EXPECT_EQ(join(*guest), -1);
    EXPECT_EQ(join(*other), 1) << "a player could join a full lobby";
    owner->Send({{"kind", "setLobby"}, {"setting", "flag"}, {"value", false}});
    owner->TakePushedKinds();
    EXPECT_EQ(join(*other), 3) << "a player could join during a search";
    EXPECT_EQ(Text(other->Ask({{"kind", "joinLobby"}, {"id", "gone"}}), "error"), "0");
}

TEST_F(PlayerServerTest, InvitationsSurviveAShortDisconnect) {
    const auto ann = SignIn("ann");
    ann->Ask({{"kind", "createLobby"}});
    ann->Send({{"kind", "setLobby"}, {"setting", "setting"}, {"value", 0}});  // by invitation only
    std::string lobby;
    {
        const auto bo = SignIn("bo");
        ann->Ask({{"kind", "inviteLobby"}, {"id", bo->id}});
        lobby = Text(bo->Next("lobby_invite"), "id");
        ann->TakePushedKinds();
        bo->socket.Abort();
        ann->Next("lobby_update");
    }
    const Json answer = SignIn("bo")->Ask({{"kind", "joinLobby"}, {"id", lobby}});
    EXPECT_FALSE(answer.AsMap().Contains("error")) << answer.Write();
}

namespace {
class ImpatientServerTest : public PlayerServerTest {
  protected:
    ImpatientServerTest() : PlayerServerTest({.lobbyTimeout = 100ms}) {}
};
class HurriedServerTest : public PlayerServerTest {
  protected:
    HurriedServerTest() : PlayerServerTest({.timeToSignIn = 5s}) {}  // enough to send a password
};
}  // namespace

TEST_F(ImpatientServerTest, PlayersWhoStayAwayLoseTheirPlaceInTheLobby) {
    SignIn("bo")->socket.Abort();
    while (server.ClientCount() > 0) std::this_thread::sleep_for(1ms);
    const auto ann = SignIn("ann"), bo = SignIn("bo");  // Bo is back, and no longer counts as absent
    ann->Ask({{"kind", "createLobby"}});
    bo->Ask({{"kind", "joinLobby"}, {"id", store.Players().Get(std::stoll(ann->id)).lobby}});
    ann->socket.Abort();
    std::string owner;
    while (owner != bo->id) owner = Text(bo->Next("lobby_update"), "lobby/owner");
}

TEST_F(ImpatientServerTest, PlayersWhoStayAwayLoseTheirInvitations) {
    const auto ann = SignIn("ann"), bo = SignIn("bo");
    ann->Ask({{"kind", "createLobby"}});
    ann->Ask({{"kind", "inviteLobby"}, {"id", bo->id}});
    const auto waitFor = [&](size_t count) {
        while (Field(ann->Next("lobby_update"), "lobby/invited").AsList().size() != count) {
        }
    };
    waitFor(1);
    bo->socket.Abort();
    waitFor(0);
}

TEST_F(HurriedServerTest, DisconnectsClientsThatDoNotSignIn) {
    const auto signedIn = SignIn("known");
    TestPlayer silent(Address(), "silent"), wrong(Address(), "known");
    wrong.socket.SendAsync("known\nwrong").Wait();
    // If checking passwords takes long, the time may be over before the client gets an answer.
    for (auto answer = wrong.NextFrame(); answer; answer = wrong.NextFrame()) EXPECT_EQ(answer, "1");
    EXPECT_FALSE(silent.NextFrame());
    EXPECT_EQ(signedIn->TakePushedKinds(), "");
}

// --- Matches ---

namespace {
/// Every player counts as present in every room except "empty". Only RewardPaceTest limits how often they get
/// rewards.
class RewardTest : public PlayerServerTest {
  protected:
    explicit RewardTest(std::chrono::milliseconds minMatchTime = 0ms)
        : PlayerServerTest({.isInRoom = [](const std::string& room, AccountId) { return room != "empty"; },
                            .minMatchTime = minMatchTime}) {}

    int ExperienceAfter(TestPlayer& player, const std::vector<std::string>& rooms) {
        for (const std::string& room : rooms) {
            player.Send({{"kind", "enterMatch"}, {"value", "fra%" + room}});
            player.Send({{"kind", "matchXp"}, {"xp", 500}});
        }
        player.TakePushedKinds();
        return store.Accounts().Find(std::stoll(player.id))->experience;
    }
};
class RewardPaceTest : public RewardTest {
  protected:
    RewardPaceTest() : RewardTest(500ms) {}
};
}  // namespace

TEST_F(RewardPaceTest, RewardsNoMoreMatchesThanCanBePlayed) {
    const auto player = SignIn("a");
    EXPECT_EQ(ExperienceAfter(*player, {"empty"}), 0);
    const auto start = std::chrono::steady_clock::now() - 1ms;  // the service counts whole milliseconds
    const int first = ExperienceAfter(*player, {"A", "B", "A", "B", "A"});
    EXPECT_GE(first, 1000)
        << "the second match was not rewarded, although the player may have left the first early";
    EXPECT_LE(first, 500 * (2 + (std::chrono::steady_clock::now() - start) / 500ms));
    std::this_thread::sleep_for(500ms);
    const int second = ExperienceAfter(*player, {"A", "empty", "B"});
    EXPECT_GE(second, first + 500);
    EXPECT_LE(second, 500 * (2 + (std::chrono::steady_clock::now() - start) / 500ms));
}

TEST_F(RewardTest, CountsTheTimeInMatches) {
    const auto player = SignIn("a");
    player->Ask({{"kind", "enterMatch"}, {"value", "fra%A"}});
    std::this_thread::sleep_for(1100ms);
    player->Send({{"kind", "matchStats"}, {"totals", JsonList{0, 0}}, {"weapons", JsonMap{}}});
    const int seconds = std::stoi(Text(player->Next("profile_update"), "playTime"));
    EXPECT_TRUE(seconds >= 1 && seconds < 20) << seconds;
}

// Without a connection, the game keeps the statistics until the next sign-in.
TEST_F(RewardTest, CountsNoTimeAfterTheMatch) {
    const auto player = SignIn("a");
    const auto start = std::chrono::steady_clock::now();
    player->Ask({{"kind", "enterMatch"}, {"value", "fra%A"}});
    player->Send({{"kind", "login"}, {"login", "a\npassword"}});
    player->Next("main_profile");
    const auto longest = std::chrono::steady_clock::now() - start;
    std::this_thread::sleep_for(1100ms);
    player->Send({{"kind", "matchStats"}, {"totals", JsonList{0, 0}}, {"weapons", JsonMap{}}});
    const int seconds = std::stoi(Text(player->Next("profile_update"), "playTime"));
    EXPECT_LE(seconds, (longest + 1ms) / 1s);
}

TEST_F(RewardTest, RewardsEachMatchOnce) {
    const auto player = SignIn("a");
    const auto drop = [&] { return player->Ask({{"kind", "matchDrop"}}).AsMap().Count() > 2; };
    const JsonMap statistics{{"kind", "matchStats"},
                             {"totals", JsonList{1, 2}},
                             {"weapons", JsonMap{{"44", JsonList{30, 12, 3, 1}}}}};
    EXPECT_FALSE(drop());
    for (const char* const room : {"fra%A", "fra%A", "fra%B"}) {
        player->Send({{"kind", "enterMatch"}, {"value", room}});
        player->Send(statistics);
        player->Send({{"kind", "matchXp"}, {"xp", 500}});
    }
    EXPECT_TRUE(drop());
    EXPECT_TRUE(drop());
    EXPECT_FALSE(drop());
    const auto account = store.Accounts().Find(std::stoll(player->id));
    EXPECT_EQ(account->experience, 1000);
    EXPECT_EQ(account->matches, 2);
    Json counters;
    for (int i = 0; i < 4; ++i) counters = player->Next("profile_update");
    EXPECT_EQ(Text(counters, "weapons"), R"({"44":[60,24,6,2]})");
    EXPECT_EQ(Text(counters, "kills"), "6");
}

TEST_F(RewardTest, RepeatedClaimsGetTheSameRewards) {
    const auto player = SignIn("a");
    const auto drop = [&](const char* room, int number) {
        return player->Ask({{"kind", "matchDrop"}, {"room", room}, {"number", number}}).Write();
    };
    player->Send({{"kind", "enterMatch"}, {"value", "fra%A"}});
    const std::string first = drop("fra%A", 1), second = drop("fra%A", 2), none = drop("fra%A", 3);
    EXPECT_NE(first, none);
    EXPECT_NE(second, none);
    player->Send({{"kind", "login"}, {"login", "a\npassword"}});
    EXPECT_EQ(drop("fra%A", 1), first);
    EXPECT_EQ(drop("fra%A", 2), second);
    // Late claims take nothing away from the next match.
    player->Send({{"kind", "enterMatch"}, {"value", "fra%B"}});
    EXPECT_EQ(drop("fra%A", 3), none);
    EXPECT_NE(drop("fra%B", 1), none);
    EXPECT_NE(drop("fra%B", 2), none);
}

TEST_F(PlayerServerTest, DeliversTheChatOfAMatch) {
    const auto ann = SignIn("ann"), bo = SignIn("bo"), cy = SignIn("cy");
    for (TestPlayer* const player : {ann.get(), bo.get()}) {
        player->Ask({{"kind", "enterMatch"}, {"value", "fra%A"}});
    }
    cy->Ask({{"kind", "enterMatch"}, {"value", "fra%B"}});
    ann->Send({{"kind", "matchChat"}, {"value", "go"}, {"team", 1}});
    EXPECT_EQ(Text(ann->Next("game_chat"), "value"), "go");
    const Json line = bo->Next("game_chat");
    EXPECT_EQ(Text(line, "id") + Text(line, "team"), ann->id + "1");
    EXPECT_EQ(cy->TakePushedKinds(), "");

    server.KickFromMatch(std::stoll(bo->id));
    EXPECT_EQ(Text(ann->Next("game_kick"), "id"), bo->id);
}

// --- Failures ---

TEST_F(PlayerServerTest, ReportsAFullDisk) {
    const auto player = SignIn("a"), other = SignIn("b");
    int box = 0;
    for (const Item& item : store.Items().Of(std::stoll(player->id))) {
        if (item.definition == 401) box = item.id;
    }
    signal(SIGXFSZ, SIG_IGN);
    const rlimit none{.rlim_cur = 0, .rlim_max = RLIM_INFINITY}, all{RLIM_INFINITY, RLIM_INFINITY};
    setrlimit(RLIMIT_FSIZE, &none);
    for (const JsonMap& request :
         std::vector<JsonMap>{{{"kind", "send"}, {"id", other->id}, {"value", "hello"}},
                              {{"kind", "setName"}, {"value", "Anna"}},
                              {{"kind", "buyItem"}, {"item", 401}, {"count", 1}},
                              {{"kind", "exchange"}},
                              {{"kind", "befriend"}, {"id", other->id}},
                              {{"kind", "openItem"}, {"item", box}}}) {
        EXPECT_TRUE(player->Ask(request).AsMap().Contains("failed")) << Json(request).Write();
    }
    const Json letters = player->Ask({{"kind", "history"}, {"id", "9999998"}, {"page", 0}, {"size", 20}});
    EXPECT_FALSE(letters.AsMap().Contains("failed"))
        << "messages that cannot be marked as read were not returned";
    player->Send({{"kind", "itemState"}, {"item", box}, {"state", 0}});
    EXPECT_EQ(Text(player->Next("main_notice"), "number"), "10");
    setrlimit(RLIMIT_FSIZE, &all);
    EXPECT_FALSE(player->Ask({{"kind", "setName"}, {"value", "Anna"}}).AsMap().Contains("failed"));
    EXPECT_EQ(Text(player->Next("main_profile"), "name"), "Anna");
    EXPECT_EQ(other->TakePushedKinds(), "");
}

// --- Invalid messages ---

TEST_F(PlayerServerTest, DropsBadMessagesAndContinues) {
    const auto player = SignIn("a");
    const Json deep = Json::Parse(std::string(150, '[') + std::string(150, ']'));
    for (const JsonMap& message : std::vector<JsonMap>{
             {},
             {{"kind", nullptr}},
             {{"kind", "nonsense"}},
             {{"kind", "search"}},
             {{"kind", "search"}, {"query", "' OR 1=1 --"}, {"page", -1}, {"size", 10}},
             {{"kind", "search"}, {"query", "x"}, {"page", 0}, {"size", 1'000'000'000}},
             {{"kind", "history"}, {"id", "99999999999999999999"}, {"page", 0}, {"size", 1}},
             {{"kind", "send"}, {"id", player->id}, {"value", deep}},
             {{"kind", "send"}, {"id", "9999998"}, {"value", std::string(501, 'x')}},
             {{"kind", "enterMatch"}, {"value", "fra%room;name"}},
             {{"kind", "matchStats"}, {"totals", JsonList{}}, {"weapons", JsonMap{}}},
             {{"kind", "matchStats"}, {"totals", JsonList{0, 0}}, {"weapons", JsonMap{{"44", JsonList{-1}}}}},
             {{"kind", "matchXp"}, {"xp", 5001}},
             {{"kind", "craftItems"}, {"list", JsonList{1.5}}},
             {{"kind", "buyItem"}, {"item", 301}, {"count", 0}}}) {
        const Json answer = player->Ask(message);
        EXPECT_TRUE(Field(answer, "failed").AsBool()) << Json(message).Write();
    }
    EXPECT_EQ(Engine::Journal::TakeErrors(), std::vector<std::string>());
}

TEST_F(PlayerServerTest, HostileFramesEndNoOtherConnection) {
    const auto witness = SignIn("witness");
    for (const std::string& frame :
         {std::string("plain"), std::string(), std::string(900'000, '1'), std::string(2 << 20, 'x')}) {
        const auto player = SignIn("hostile");
        static_cast<void>(player->socket.SendAsync(frame));
        try {
            while (player->NextFrame()) {
            }
        } catch (const Engine::WebSocketError&) {
        }
        EXPECT_FALSE(player->socket.IsOpen());
    }
    const auto flood = SignIn("flood");
    for (int i = 0; i < 500; ++i) static_cast<void>(flood->socket.SendAsync("x"));
    EXPECT_EQ(witness->TakePushedKinds(), "");
}

}  // namespace Servers
