#include "tarnwick/game/search/RoomClient.h"

#include <set>

#include "engine/scene/Assets.h"
#include "engine/system/Device.h"
#include "tarnwick/OwnAddress.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/StateIds.h"
#include "tarnwick/room/NetworkObjectPool.h"
#include "tarnwick/room/RoomAdmission.h"
#include "tarnwick/room/RoomFixture.h"

using namespace Vornhelm::Tarnwick;
using Game::RoomProps;

namespace {

/// Answers admission requests as the test wants.
struct Doorman : RoomAdmission {
    std::optional<int32_t> answer = 0;
    Task<std::optional<int32_t>> lateAnswer;  // used instead of `answer` when it is set
    int asked = 0;
    Task<std::optional<int32_t>> Ask(std::string, std::string) override {
        asked++;
        if (lateAnswer) return lateAnswer;
        return Task<std::optional<int32_t>>::FromResult(answer);
    }
};

/// The region's server has its own address, so that tests can run in parallel.
class Matchmaking : public GameTest {
  protected:
    Matchmaking() {
        Device::Current().applicationVersion = "test";
        ServiceAddress::Current().host = Address;
        RoomClient::RetryDelayWithoutNetwork = {};
        RoomClient::RetryDelay = std::chrono::milliseconds(100);
        RoomAdmission::Current() = doorman;
        request->SetFirstText("me");
        request->SetSecondText("Me");
        options->SetFirstText("me");
        options->SetSecondText("Me");
    }
    ~Matchmaking() override { RoomAdmission::Current() = nullptr; }

    template <class T>
    std::string Outcome(const Task<T>& task) {
        if (!RunUntil([&] { return task.IsCompleted(); })) return "it does not end";
        try {
            task.Wait();
            return "done";
        } catch (const Error& error) {
            return error.TypeName();
        }
    }
    const Realtime::Room& Room() { return *RoomService::Client().CurrentRoom(); }
    /// Opens a room in which a player waits for others.
    void Open(const std::string& name, Guest& owner) {
        owner.client.Connect(Address, 5055, "", "test");
        RunUntil([&] { return owner.client.Update(), owner.client.IsConnected(); });
        owner.client.CreateRoom(name, DefuseRoom(), {"test"});
        ASSERT_TRUE(RunUntil([&] { return owner.client.Update(), owner.client.InRoom(); }));
    }
    /// Starts the room's match. Before that, searches can find the room for only ten seconds.
    static void BeginMatch(Guest& owner) {
        ASSERT_TRUE(owner.client.InstantiateRoomObject("ChatManager", {}, {}));
        owner.client.SetRoomProperties({{RoomProps::StateKey, uint8_t(10)}});
        owner.client.Update();
    }
    /// Returns the options of a Defuse room that searches can find.
    static Realtime::RoomOptions DefuseRoom() {
        Realtime::RoomOptions room{.maxPlayers = 10};
        room.properties = Realtime::MakeTable({{RoomProps::GameModeKey, "Defuse"},
                                               {RoomProps::LevelKey, "Quarry"},
                                               {RoomProps::RegionKey, "fra"},
                                               {RoomProps::StateKey, uint8_t(0)},
                                               {RoomProps::SandboxKey, int32_t(0)}});
        room.lobbyKeys = {RoomProps::GameModeKey, RoomProps::LevelKey, RoomProps::StateKey,
                          RoomProps::SandboxKey};
        return room;
    }

    const std::string Address = OwnAddress();
    std::unique_ptr<Realtime::Server> server =
        std::make_unique<Realtime::Server>(Realtime::Server::Options{Address});
    std::shared_ptr<Doorman> doorman = std::make_shared<Doorman>();
    const AssetRef<Game::GameMode> mode = Game::GameModes::Load("Defuse");
    std::shared_ptr<RoomSearchFilter> request = std::make_shared<RoomSearchFilter>(mode);
    std::shared_ptr<CreateRoomOptions> options = std::make_shared<CreateRoomOptions>(mode);
};

}  // namespace

TEST_F(Matchmaking, CreatesRoomsWithAllSearchableProperties) {
    options->SetVisibility(RoomAccess::Private);
    options->SetText("abc");
    options->SetNumber(3);
    options->SetExpectedPlayers({"friend"});
    int reports = 0;
    const auto task = RoomClient::Create(
        "fra", options,
        [&](const RegionRef& region, int32_t, int32_t) { reports += region->Code() == "fra"; }, {});
    EXPECT_TRUE(RoomClient::IsActive());
    EXPECT_EQ(Outcome(RoomClient::Create("fra", options, nullptr, {})), "InvalidOperationError");
    ASSERT_EQ(Outcome(task), "done");
    EXPECT_EQ(task.GetResult().SecondText(), "Defuse-abc");
    EXPECT_FALSE(RoomClient::IsActive());
    EXPECT_GT(reports, 0);
    EXPECT_EQ(Room().maxPlayers, 10);
    EXPECT_EQ(RoomProps::GetGameModeName(Room()), "Defuse");
    EXPECT_EQ(RoomProps::GetRegion(Room()), "fra");
    EXPECT_EQ(RoomProps::GetRoomAccess(Room()), RoomAccess::Private);
    EXPECT_EQ(RoomProps::GetSessionId(Room()), 3);
    EXPECT_NO_THROW(Level::LevelCatalog::FindByName(RoomProps::GetLevelName(Room())));
}

TEST_F(Matchmaking, FindsOnlyRoomsThatMatchTheRequest) {
    Guest other;
    Open("waiting", other);
    BeginMatch(other);

    request->SetLevels({Level::LevelCatalog::FindByName("Harbor")});
    request->SetFirstFlag(true);
    request->SetSecondFlag(true);
    auto task = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_EQ(Outcome(task), "done");
    EXPECT_NE(Room().name, "waiting") << "found a room with another level";
    EXPECT_EQ(Outcome(RoomClient::Disconnect()), "done");

    request->SetLevels({});
    request->SetFirstFlag(false);
    task = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), task.IsCompleted(); }));
    EXPECT_EQ(task.GetResult().SecondText(), "waiting");
    EXPECT_EQ(doorman->asked, 1);
}

// The last match took its object pool with it. The client needs none while it only asks for admission.
TEST_F(Matchmaking, BeingRefusedByARunningMatchCausesNoErrors) {
    Guest other;
    Open("running", other);
    ASSERT_TRUE(other.client.InstantiateRoomObject("ChatManager", {}, {}));

    RoomService::Client().SetObjectPool(std::make_unique<NetworkObjectPool>().get());
    doorman->answer = 1;
    request->SetFirstFlag(true);
    request->SetSecondFlag(true);
    const auto task = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), task.IsCompleted(); }));
    EXPECT_EQ(doorman->asked, 1);
    EXPECT_NE(task.GetResult().SecondText(), "running");
    EXPECT_EQ(Journal::TakeErrors(), std::vector<std::string>());
}

TEST_F(Matchmaking, StaysInTheRoomWhenTheServiceFailsBriefly) {
    Guest other;
    Open("waiting", other);

    doorman->answer = std::nullopt;
    request->SetFirstFlag(true);
    const auto task = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), doorman->asked > 1; }));
    doorman->answer = 0;
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), task.IsCompleted(); }));
    EXPECT_EQ(task.GetResult().SecondText(), "waiting");
}

TEST_F(Matchmaking, WaitsForASilentServiceOnlyOnce) {
    Guest other;
    Open("waiting", other);
    const TaskSource<std::optional<int32_t>> silence;
    doorman->lateAnswer = silence.GetTask();
    request->SetFirstFlag(true);
    const auto task = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), doorman->asked == 1; }));
    Frame(1, 15);
    silence.TrySetResult(std::nullopt);
    ASSERT_TRUE(RunUntil(
        [&] { return other.client.Update(), doorman->asked > 1 || !RoomService::Client().InRoom(); }));
    EXPECT_EQ(doorman->asked, 1) << "asked the silent service again instead of leaving the room";
    doorman->lateAnswer = Task<std::optional<int32_t>>();
    EXPECT_TRUE(RunUntil([&] { return other.client.Update(), task.IsCompleted(); }));
}

TEST_F(Matchmaking, ConnectsToTheServerInTheStoredSettings) {
    EXPECT_EQ(Outcome(RoomOperations::ConnectUsingSettings("test")), "done");
    EXPECT_EQ(Realtime::LastServer::Address, Address);
}

TEST_F(Matchmaking, PrivateRoomsRefuseStrangersAndTheNextOperationStartsAtOnce) {
    Realtime::Client other;
    other.Connect(Address, 5055, "", "test");
    RunUntil([&] { return other.Update(), other.IsConnected(); });
    Realtime::RoomOptions room;
    room.properties = Realtime::MakeTable({{RoomProps::AccessKey, RoomAccess::Private}});
    other.CreateRoom("private", room, {"test"}, {"friend"});
    ASSERT_TRUE(RunUntil([&] { return other.Update(), other.InRoom(); }));

    const auto join = std::make_shared<JoinRoomRequest>("private");
    join->SetFirstText("stranger");
    EXPECT_EQ(Outcome(RoomClient::JoinRoom("fra", join, nullptr, {})), "RoomOperationAbortedException");
    EXPECT_FALSE(RoomService::Client().IsConnected());
    join->SetFirstText("friend");
    EXPECT_EQ(Outcome(RoomClient::JoinRoom("fra", join, nullptr, {})), "done");
}

TEST_F(Matchmaking, EachFailureThrowsItsErrorAndFreesTheClient) {
    CancellationSource cancellation;
    const auto searching = RoomClient::FindRoom("fra", request, nullptr, cancellation.Token());
    Frame(5);
    cancellation.Cancel();
    const auto next = RoomClient::Create("fra", options, nullptr, {});  // the search is still ending
    EXPECT_EQ(Outcome(searching), "OperationCancelledError");
    EXPECT_EQ(Outcome(next), "done");
    EXPECT_EQ(Outcome(RoomClient::Disconnect()), "done");

    CancellationSource late;
    const auto cancelInRoom = [&](const RegionRef&, int32_t, int32_t) {
        if (RoomService::Client().InRoom()) late.Cancel();
    };
    EXPECT_EQ(Outcome(RoomClient::Create("fra", options, cancelInRoom, late.Token())),
              "OperationCancelledError");
    EXPECT_FALSE(RoomService::Client().IsConnected());

    EXPECT_EQ(Outcome(RoomClient::FindRoom("xyz", request, nullptr, {})), "ArgumentError");
    EXPECT_EQ(Outcome(RoomClient::FindRoom(std::nullopt, request, nullptr, {})), "ArgumentNullError");
    EXPECT_EQ(Outcome(RoomClient::JoinRoom("fra", std::make_shared<JoinRoomRequest>("nowhere"), nullptr, {})),
              "RoomJoinFailedException");
    Device::Current().applicationVersion.assign(5000, 'x');  // refused like a login with a different version
    EXPECT_EQ(Outcome(RoomClient::FindRoom("fra", request, nullptr, {})), "RoomVersionException");
    Device::Current().applicationVersion = "test";
    server.reset();
    EXPECT_EQ(Outcome(RoomClient::Create("fra", options, nullptr, {})), "RoomConnectFailedException");
    EXPECT_FALSE(RoomClient::IsActive());
    EXPECT_FALSE(RoomService::Client().IsConnected());
}

TEST_F(Matchmaking, AFullRoomATakenNameAndALostServerFreeTheClient) {
    Realtime::Client other;
    other.Connect(Address, 5055, "", "test");
    RunUntil([&] { return other.Update(), other.IsConnected(); });
    const std::string name = RoomClient::ModeQualifiedName("mine", mode);
    other.CreateRoom(name, {.maxPlayers = 1}, {"test"});
    ASSERT_TRUE(RunUntil([&] { return other.Update(), other.InRoom(); }));

    const auto join = std::make_shared<JoinRoomRequest>(name);
    join->SetFirstText("me");
    EXPECT_EQ(Outcome(RoomClient::JoinRoom("fra", join, nullptr, {})), "RoomJoinFailedException");
    EXPECT_FALSE(RoomService::Client().IsConnected());
    options->SetText("mine");
    EXPECT_EQ(Outcome(RoomClient::Create("fra", options, nullptr, {})), "RoomCreateFailedException");
    EXPECT_FALSE(RoomService::Client().IsConnected());

    const auto searching = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_TRUE(RunUntil([&] { return RoomService::Client().IsConnected(); }));
    server.reset();
    RunUntil([&] { return searching.IsCompleted(); });  // the client tries to reconnect for a while
    // A step that was running fails; one that was about to start is refused.
    const std::set<std::string> errors{"RoomConnectFailedException", "WrongPeerStateException"};
    EXPECT_TRUE(errors.contains(Outcome(searching)));
    EXPECT_FALSE(RoomClient::IsActive());

    server = std::make_unique<Realtime::Server>(Realtime::Server::Options{Address});
    options->SetText("again");
    EXPECT_EQ(Outcome(RoomClient::Create("fra", options, nullptr, {})), "done");
}

TEST_F(Matchmaking, CancellingAtTheMomentOfSuccessKeepsNoPlaceInTheRoom) {
    Guest other;
    other.client.Connect(Address, 5055, "", "test");
    RunUntil([&] { return other.client.Update(), other.client.IsConnected(); });
    other.client.CreateRoom("theirs", {.playerTimeToLive = 25'000}, {"test"});
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), other.client.InRoom(); }));

    CancellationSource cancellation;
    const auto join = std::make_shared<JoinRoomRequest>("theirs");
    join->SetFirstText("me");
    const auto cancelInRoom = [&](const RegionRef&, int32_t, int32_t) {
        if (!RoomService::Client().InRoom()) return;
        while (other.client.PlayerCount() < 2) other.client.Update();
        cancellation.Cancel();
    };
    const auto joining = RoomClient::JoinRoom("fra", join, cancelInRoom, cancellation.Token());
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), joining.IsCompleted(); }));
    EXPECT_EQ(Outcome(joining), "OperationCancelledError");
    ASSERT_TRUE(RunUntil([&] { return other.client.Update(), other.client.PlayerCount() == 1; }));
    EXPECT_EQ(other.client.CurrentRoom()->players.size(), 1u)
        << "a place is kept for the player who cancelled";
    EXPECT_EQ(Outcome(RoomClient::JoinRoom("fra", join, nullptr, {})), "done");
}

TEST_F(Matchmaking, CancellingReportsNoFailureAtAnyStep) {
    for (int frames = 0; frames < 10; frames++) {
        CancellationSource cancellation;
        const auto creating = RoomClient::Create("fra", options, nullptr, cancellation.Token());
        ASSERT_TRUE(RunUntil([] { return RoomService::Client().IsConnected(); }));
        if (frames > 0) Frame(frames);
        if (creating.IsCompleted()) break;
        cancellation.Cancel();
        RoomClient::AbortOperation();
        EXPECT_EQ(Outcome(creating), "OperationCancelledError") << frames;
    }
}

TEST_F(Matchmaking, CancellingWhileConnectingStartsNoFurtherAttempt) {
    using enum Realtime::ConnectionState;
    Realtime::Client& client = RoomService::Client();
    CancellationSource cancellation;
    const auto searching = RoomClient::FindRoom("fra", request, nullptr, cancellation.Token());
    ASSERT_TRUE(client.ConnectionState() == Connecting);
    cancellation.Cancel();
    client.Disconnect();
    ASSERT_TRUE(RunUntil([&] { return client.ConnectionState() == Disconnected; }));
    bool triesAgain = false;
    ASSERT_TRUE(RunUntil([&] {
        triesAgain = triesAgain || client.ConnectionState() != Disconnected;
        return searching.IsCompleted();
    }));
    EXPECT_FALSE(triesAgain);
    EXPECT_EQ(Outcome(searching), "OperationCancelledError");
}

TEST_F(Matchmaking, CancellingBetweenTwoAttemptsEndsTheSearchAtOnce) {
    RoomClient::RetryDelay = std::chrono::hours(1);
    CancellationSource cancellation;
    const auto searching = RoomClient::FindRoom("fra", request, nullptr, cancellation.Token());
    // The search has asked for a room, and there is none.
    ASSERT_TRUE(RunUntil([] { return Realtime::LastServer::Kind == Realtime::ServerKind::GameServer; }));
    cancellation.Cancel();
    EXPECT_EQ(Outcome(searching), "OperationCancelledError");
}

TEST_F(Matchmaking, TheSearchContinuesAfterALostConnection) {
    request->SetFirstFlag(true);
    int reports = 0;
    const auto loseOnce = [&](const RegionRef&, int32_t, int32_t) {
        if (reports++ == 0) RoomService::Client().Disconnect();
    };
    EXPECT_EQ(Outcome(RoomClient::FindRoom("fra", request, loseOnce, {})), "done");
    EXPECT_GT(reports, 1);
}

// Each attempt fails at once, as on a device without a network.
TEST_F(Matchmaking, ConnectingContinuesAfterSecondsWithoutANetwork) {
    RoomClient::RetryDelayWithoutNetwork = std::chrono::seconds(1);
    server.reset();
    const auto start = std::chrono::steady_clock::now();
    const auto creating = RoomClient::Create("fra", options, nullptr, {});
    RunUntil([&] { return std::chrono::steady_clock::now() - start > std::chrono::seconds(4); });
    EXPECT_FALSE(creating.IsCompleted());
    server = std::make_unique<Realtime::Server>(Realtime::Server::Options{Address});
    EXPECT_EQ(Outcome(creating), "done");
}

// Players must find each other even if one machine has opened many rooms that wait for players.
TEST_F(Matchmaking, PlayersWhoLeaveAnIdleRoomMeetInANewOneOrJoinARunningMatch) {
    Guest waiting, former;
    Open("waiting", waiting);
    BeginMatch(waiting);
    request->SetFirstFlag(true);
    request->SetFormerRoom("Defuse-former", Game::State::StateIds::Warmup);
    const auto search = [&] {
        const auto task = RoomClient::FindRoom("fra", request, nullptr, {});
        EXPECT_TRUE(
            RunUntil([&] { return waiting.client.Update(), former.client.Update(), task.IsCompleted(); }));
        return task.GetResult().SecondText();
    };
    const std::string place = search();
    EXPECT_NE(place, "waiting");
    EXPECT_EQ(Outcome(RoomClient::Leave()), "done");

    Open(place, former);
    BeginMatch(former);
    EXPECT_EQ(search(), place);
    EXPECT_EQ(Room().players.size(), 2u);
    EXPECT_EQ(doorman->asked, 1) << "joined without asking for admission";
    EXPECT_EQ(Outcome(RoomClient::Leave()), "done");

    waiting.client.SetRoomProperties({{RoomProps::StateKey, Game::State::StateIds::Warmup}});
    EXPECT_TRUE(RunUntil([&] { return waiting.client.Update(), search() == "waiting"; }));
}

// Modified clients can open such rooms. A player who entered one would end up in the menu, and the next
// search would find the same room again.
TEST_F(Matchmaking, SkipsRoomsWhoseMatchCannotBePlayed) {
    const Realtime::Table traps[] = {{{RoomProps::RegionKey, "nowhere"}},
                                     {{RoomProps::LevelKey, "nowhere"}},
                                     {{RoomProps::AccessKey, RoomAccess::Private}},
                                     {{RoomProps::RegionKey, 1}}};
    Guest openers[std::size(traps)];
    const auto play = [&](const std::function<bool()>& condition) {
        return RunUntil([&] {
            for (Guest& opener : openers) opener.client.Update();
            return condition();
        });
    };
    for (size_t i = 0; i < std::size(traps); i++) {
        Realtime::Client& client = openers[i].client;
        client.Connect(Address, 5055, "", "test");
        ASSERT_TRUE(play([&] { return client.IsConnected(); }));
        const Realtime::RoomOptions room = DefuseRoom();
        room.properties->Merge(traps[i]);
        client.CreateRoom("trap " + std::to_string(i), room, {"test"});
        ASSERT_TRUE(play([&] { return client.InRoom(); }));
    }
    request->SetFirstFlag(true);
    const auto search = RoomClient::FindRoom("fra", request, nullptr, {});
    ASSERT_TRUE(play([&] { return search.IsCompleted(); }));
    EXPECT_TRUE(Room().name.starts_with("Defuse-")) << Room().name;
    EXPECT_EQ(doorman->asked, 0);
}
