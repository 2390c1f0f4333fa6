#include "tarnwick/game/GameManager.h"

#include <thread>

#include "engine/canvas/CanvasSystem.h"
#include "engine/input/Input.h"
#include "engine/runtime/Guid.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Templates.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "protocol/players/Texts.h"
#include "servers/backend/BackendServer.h"
#include "servers/players/PlayerServer.h"
#include "servers/players/TestPlayer.h"
#include "servers/store/Store.h"
#include "tarnwick/OwnAddress.h"
#include "tarnwick/RemoveFolder.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/MatchEventArgs.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/state/NextLevelVoteProps.h"
#include "tarnwick/game/state/RewardMessage.h"
#include "tarnwick/game/ui/GameStateView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/PauseView.h"
#include "tarnwick/game/ui/TeamGameStatsView.h"
#include "tarnwick/game/ui/TeamSelectView.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/LevelUpView.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/Dialog.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Game {
namespace {

using Realtime::Key;
using Realtime::Value;
using State::StateIds;

/// A game on its way through a match, and another player whose client only sends what the test tells it to.
/// Each test process has its own address for the room server, so that tests can run in parallel.
class GameManagerTest : public GameTest {
  protected:
    GameManagerTest() {
        Device::Current().applicationVersion = "test";
        Device::Current().screen.SetResolution(1280, 720);
        ServiceAddress::Current().host = address;
        RoomClient::RetryDelay = std::chrono::milliseconds(100);
        world.System<CanvasSystem>();
        world.SetSceneReader(ReadSceneFile);
    }

    /// These matches have no player service, but MessagesSupport needs one: its errors are ignored.
    void TearDown() override {
        for (const std::string& error : Journal::TakeErrors()) {
            if (error.find("MessagesSupport") == std::string::npos) ADD_FAILURE() << "recorded: " << error;
        }
    }

    void UpdateOther() {
        KeepTalking(other.client);
        other.client.Update();
    }
    bool PlayUntil(const std::function<bool()>& condition) {
        const auto isSo = [&] { return UpdateOther(), condition(); };
        return RunUntil(isSo) || RunUntil(isSo);  // loading a whole match may take long on a busy machine
    }
    Realtime::RoomOptions Options() const {
        Realtime::RoomOptions options{.maxPlayers = 10, .playerTimeToLive = 60'000};
        options.properties = Realtime::MakeTable({{RoomProps::GameModeKey, mode},
                                                  {RoomProps::LevelKey, std::string("Quarry")},
                                                  {RoomProps::StateKey, uint8_t(0)},
                                                  {RoomProps::SandboxKey, int32_t(0)},
                                                  {RoomProps::RegionKey, std::string("fra")}});
        options.lobbyKeys = {RoomProps::GameModeKey, RoomProps::LevelKey, RoomProps::StateKey,
                             RoomProps::SandboxKey};
        return options;
    }
    /// Joins a room that the other player has created, and whose match they lead.
    void FollowTheOther() {
        other.client.Connect(address, Realtime::DefaultPort, "", "test");
        ASSERT_TRUE(PlayUntil([&] { return other.client.IsConnected(); }));
        other.client.CreateRoom("his", Options(), {"test"});
        ASSERT_TRUE(PlayUntil([&] { return other.client.InRoom(); }));
        Finish(RoomOperations::Connect(address, Realtime::DefaultPort, "", "test"));
        Finish(RoomOperations::JoinRoom("his", {}, false));
        ASSERT_TRUE(PlayUntil([&] { return other.client.PlayerCount() == 2; }));
        Start();
    }
    /// Joins the other player's match, which has already begun. `age` is the age of its state in seconds.
    void FollowTheOthersMatch(double age = 0, uint8_t state = StateIds::Warmup) {
        other.client.SetObjectPool(&other);
        FollowTheOther();
        MakeSceneObjects(other);
        LeadInto(state, age);
        ASSERT_TRUE(PlayUntil(IsPlaying));
    }
    static void MakeSceneObjects(Guest& master) {
        for (const char* const name :
             {"GameRpcHelper", "NextLevelVoteRpcHelper", "RadarManager", "ChatManager"}) {
            ASSERT_TRUE(master.client.InstantiateRoomObject(name, {}, {}));
        }
    }
    /// Creates the additional objects of the defuse mode.
    static void MakeRoundObjects(Guest& master) {
        master.client.InstantiateRoomObject("BombManager", {}, {});
        master.client.InstantiateRoomObject("WeaponDropManager", {}, {}, 0,
                                            {uint8_t(Inventory::WeaponId::Bomb)});
    }
    /// Returns the name of the room where players meet after leaving the other player's match.
    std::string MeetingPlace() const { return RoomClient::ModeQualifiedName("1", GameModes::Load(mode)); }
    void LeadInto(uint8_t id, double age = 0) {
        Realtime::Table state;
        RoomProps::WriteStateId(state, id);
        RoomProps::WriteStateStartTime(state, other.client.ServerTime() - age);
        other.client.SetRoomProperties(state);
    }
    /// Creates another match, in its warm-up.
    void OpenMatch(Guest& host, const std::string& name, const std::string& level) {
        const auto play = [&](const std::function<bool()>& condition) {
            return PlayUntil([&] { return host.client.Update(), condition(); });
        };
        host.client.Connect(address, Realtime::DefaultPort, "", "test");
        ASSERT_TRUE(play([&] { return host.client.IsConnected(); }));
        const Realtime::RoomOptions room = Options();
        room.properties->Set(RoomProps::LevelKey, level);
        RoomProps::WriteStateId(*room.properties, StateIds::Warmup);
        RoomProps::WriteStateStartTime(*room.properties, host.client.ServerTime());
        host.client.CreateRoom(name, room, {"test"});
        ASSERT_TRUE(play([&] { return host.client.InRoom(); }));
    }
    void Start() {
        GameManager::StartGame({"1", "Anna", {}, PlayerAttributes::InventoryItemId::None, isSimulated},
                               [this](bool, const std::optional<std::string>& error) {
                                   ends.push_back(error.value_or("without a reason"));
                               });
    }
    void Finish(const AnyTask& task) {
        ASSERT_TRUE(PlayUntil([&] { return task.IsCompleted(); })) << "the task does not end";
        task.Wait();
    }
    static bool IsPlaying() {
        return RoomService::Client().InRoom() && GameController::Instance() &&
               GameController::Instance()->CurrentStateId() != StateIds::None;
    }
    /// Joins the other player's room and becomes its master client.
    void TakeOverFromTheOther() {
        FollowTheOther();
        other.client.Disconnect();
        ASSERT_TRUE(PlayUntil(IsPlaying));
    }
    /// Expects the player to leave the other's room and to play in a different one, without having seen the
    /// menu.
    void ExpectAnotherMatch(const Ref<GameController>& former = GameController::Instance()) {
        ASSERT_TRUE(PlayUntil([&] { return other.client.CurrentRoom()->players.size() == 1; }));
        ASSERT_TRUE(PlayUntil([&] { return !former && IsPlaying(); }));
        EXPECT_NE(RoomService::CurrentRoom().name, "his");
        EXPECT_EQ(ends, std::vector<std::string>());
    }

    std::string mode = "Deathmatch";
    bool isSimulated = true;  // joins a team without being asked
    const std::string address = OwnAddress();
    std::unique_ptr<Realtime::Server> server =
        std::make_unique<Realtime::Server>(Realtime::Server::Options{address});
    Guest other;
    /// The reasons that the exit handler was given, one for each call.
    std::vector<std::string> ends;
};

/// The moments at which another device signs in.
class SignedInElsewhere : public GameManagerTest, public testing::WithParamInterface<const char*> {};

TEST_P(SignedInElsewhere, ThePlayerLeavesTheRoomAndIsToldWhy) {
    const std::string moment = GetParam();
    moment == "Playing" ? TakeOverFromTheOther() : FollowTheOther();
    if (moment == "Loading") Frame(2);
    if (moment == "Waiting") {
        ASSERT_TRUE(PlayUntil([] { return RoomService::Client().IsMessageQueueRunning(); }));
    }
    if (moment == "Playing") {
        other.client.ReconnectAndRejoin();
        ASSERT_TRUE(PlayUntil([&] { return other.client.InRoom(); }));
    }
    const auto kind = int32_t(ServiceProtocol::Alert::SignedInElsewhere);
    ServiceDialogs::ShowErrorDialog(kind);
    ServiceDialogs::ShowErrorDialog(kind);
    ASSERT_TRUE(PlayUntil([&] { return !ends.empty(); }));
    EXPECT_EQ(ends, std::vector{*LocalizationTerms::Service::Alert(kind)});
    EXPECT_FALSE(ServiceScreens::LeaveMatch);
    EXPECT_FALSE(RoomService::Client().IsConnected());
    // The player's place is free at once, and the match goes on.
    ASSERT_TRUE(PlayUntil([&] { return other.client.CurrentRoom()->players.size() == 1; }));
    EXPECT_TRUE(other.client.IsMaster());
}
INSTANTIATE_TEST_SUITE_P(Moments, SignedInElsewhere,
                         testing::Values("Starting", "Loading", "Waiting", "Playing"));

TEST_F(GameManagerTest, DeadPlayersWhoHaveToLeaveGetTheirMouseBack) {
    TakeOverFromTheOther();
    const Ref<GameController> match = GameController::Instance();
    match->Controls()->SetSourceType(Controls::InputSourceType::Keyboard);
    match->ChooseTeam(Team::Ct);
    ASSERT_TRUE(PlayUntil([&] { return bool(match->LocalPlayer()); }));
    // The mouse stays captured during the respawn.
    RoomService::Client().SetMessageQueueRunning(false);
    match->SpawnPlayer();
    Frame();
    EXPECT_TRUE(Input::IsMouseCaptured());
    RoomService::Client().SetMessageQueueRunning(true);
    ASSERT_TRUE(PlayUntil([&] { return bool(match->LocalPlayer()); }));
    match->KillLocalPlayer();
    ASSERT_TRUE(PlayUntil([&] { return !match->LocalPlayer() && Input::IsMouseCaptured(); }));
    ServiceScreens::LeaveMatch("");
    ASSERT_TRUE(PlayUntil([&] { return !ends.empty(); }));
    EXPECT_FALSE(Input::IsMouseCaptured());
}

TEST_F(GameManagerTest, PlayersCannotChangeTeamsDuringTheResults) {
    FollowTheOthersMatch(0, StateIds::Running);
    const Ref<PauseView> pause = GameController::Instance()->GetGameView()->GetView<PauseView>();
    const auto isOffered = [&] {
        for (const Ref<Button>& item : pause->GetObject()->FindAllInDescendants<Button>(true)) {
            if (item->GetObject()->Name() == *LocalizationTerms::MatchMenu::Text2()) {
                return item->GetObject()->IsActiveSelf();
            }
        }
        return false;
    };
    EXPECT_TRUE(isOffered());
    const auto choice = GameController::Instance()->GetGameView()->GetView<UI::TeamSelect::TeamSelectView>();
    choice->Show();  // opened from the pause menu
    Realtime::Table results;
    RoomProps::WriteFinalPlayers(results, RoomService::Players());
    RoomProps::WriteFinalWinTeam(results, FinalWinTeam::Draw());
    other.client.SetRoomProperties(results);
    LeadInto(StateIds::Statistics);
    ASSERT_TRUE(PlayUntil([] { return GameController::Instance()->IsDecided(); }));
    EXPECT_FALSE(isOffered());
    EXPECT_FALSE(choice->IsShown());
}

// The last player to die in a round is due to respawn just when the next round begins.
TEST_F(GameManagerTest, ASecondRespawnRequestDoesNotSpawnASecondCharacter) {
    TakeOverFromTheOther();
    const Ref<GameController> match = GameController::Instance();
    const auto isAlive = [&] { return bool(match->LocalPlayer()); };
    match->ChooseTeam(Team::Ct);
    ASSERT_TRUE(PlayUntil(isAlive));
    match->KillLocalPlayer();
    ASSERT_TRUE(PlayUntil([&] { return !isAlive(); }));

    RoomService::Client().SetMessageQueueRunning(false);  // the server's answer has not arrived yet
    match->SpawnPlayer();
    Frame(25, 0.2f);
    const auto players = SceneObject::FindAllAnywhere<Player::PlayerController>();
    EXPECT_EQ(std::ranges::count_if(players, [](const auto& player) { return player->IsLocal(); }), 1);
    RoomService::Client().SetMessageQueueRunning(true);
    EXPECT_TRUE(PlayUntil(isAlive));
}

TEST_F(GameManagerTest, ShootingEndsTheSpawnProtectionInEachLife) {
    using Player::PlayerPropertyKeys;
    TakeOverFromTheOther();
    const Ref<GameController> match = GameController::Instance();
    const RoomPlayer& own = GameController::GetLocalRoomPlayer();
    match->Controls()->SetSourceType(Controls::InputSourceType::Keyboard);
    const auto isProtected = [&] {
        return match->LocalPlayer() &&
               PlayerPropertyKeys::IsUntouchableAt(own, PlayerPropertyKeys::UntouchableStart(own));
    };
    match->ChooseTeam(Team::Ct);
    for (const char* const life : {"first", "next"}) {
        ASSERT_TRUE(PlayUntil(isProtected));
        Input::Feed(MouseButton::Left, true);
        // Freeze the game's time, or the protection would end by itself.
        for (int i = 0; i < 10000 && isProtected(); i++) {
            Frame(1, 0);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_FALSE(isProtected()) << life;
        Input::Feed(MouseButton::Left, false);
        match->SpawnPlayer();
    }
}

TEST_F(GameManagerTest, PlayersLeaveAMasterThatNeverStartsTheMatch) {
    FollowTheOther();
    ASSERT_TRUE(PlayUntil([] { return RoomService::Client().IsMessageQueueRunning(); }));
    ExpectAnotherMatch();
}

TEST_F(GameManagerTest, PlayersSoonLeaveAMasterThatGoesSilent) {
    FollowTheOthersMatch(1000);
    const Ref<GameController> former = GameController::Instance();
    const float start = Clock::Time();
    while (Clock::Time() < start + 15) UpdateOther(), Frame(1, 0.2f);
    EXPECT_EQ(other.client.PlayerCount(), 2);
    while (Clock::Time() < start + 25) UpdateOther(), Frame(1, 0.2f);
    ExpectAnotherMatch(former);
}

// None of the raiders spawns, because they have put their phones down.
TEST_F(GameManagerTest, ARoundBeginsEvenIfNobodyTakesTheBomb) {
    mode = "Defuse";
    TakeOverFromTheOther();
    other.client.ReconnectAndRejoin();
    ASSERT_TRUE(PlayUntil([&] { return other.client.InRoom(); }));
    other.client.SetPlayerProperties(
        other.client.LocalPlayer(),
        {{PlayerProps::TeamKey, TeamExtensions::Opposite(GameController::LocalTeam())}});
    const double longAgo = RoomService::Client().ServerTime() - 1000;
    Realtime::Table round;
    RoomProps::WriteRoundStartTime(round, longAgo);
    RoomProps::WriteStateStartTime(round, longAgo);
    RoomProps::WriteStateId(round, StateIds::RoundStarting);
    RoomService::Client().SetRoomProperties(round);
    const auto isIn = [](uint8_t state) {
        return [=] { return GameController::Instance()->CurrentStateId() == state; };
    };
    ASSERT_TRUE(PlayUntil(isIn(StateIds::RoundStarting)));
    Frame(60, 0.2f);
    EXPECT_TRUE(PlayUntil(isIn(StateIds::RoundEnding)))
        << "the round goes on although nobody is left to fight";
}

/// Rounds that the other player leads.
class RoundsOfTheOther : public GameManagerTest {
  protected:
    void SetUp() override {
        mode = "Defuse";
        FollowTheOther();
        MakeSceneObjects(other);
        MakeRoundObjects(other);
        Realtime::Table round;
        RoomProps::WriteRoundStartTime(round, other.client.ServerTime());
        other.client.SetRoomProperties(round);
        LeadInto(StateIds::RoundRunning);
        ASSERT_TRUE(PlayUntil(IsPlaying));
    }
};

TEST_F(RoundsOfTheOther, PlayersWhoWereAwayAtTheStartOfARoundStillSpawn) {
    const Ref<GameController> match = GameController::Instance();
    EXPECT_FALSE(match->LocalPlayer()) << "a player who came during a round has spawned in it";
    Realtime::Table result;
    RoomProps::WriteWinTeam(result, WinTeam(Team::Ct, nullptr, 0));
    other.client.SetRoomProperties(result);
    RoomService::Client().SetMessageQueueRunning(false);
    for (const uint8_t id : {StateIds::RoundEnding, StateIds::RoundStarting, StateIds::RoundRunning}) {
        LeadInto(id);
    }
    Frame(30);
    RoomService::Client().SetMessageQueueRunning(true);
    EXPECT_TRUE(
        PlayUntil([&] { return match->LocalPlayer() && match->CurrentStateId() == StateIds::RoundRunning; }));
}

TEST_F(RoundsOfTheOther, PlayersGetMoneyEvenIfTheReasonForTheMvpIsUnknown) {
    const auto money = [] { return PlayerProps::GetMoney(RoomService::Client().LocalPlayer()); };
    const int before = money();
    Realtime::Table result;
    RoomProps::WriteWinTeam(result, WinTeam(Team::Ct, RoomService::Client().LocalPlayer(), 77));
    other.client.SetRoomProperties(result);
    LeadInto(StateIds::RoundEnding);
    EXPECT_TRUE(PlayUntil([&] { return money() > before; }));
    Journal::TakeErrors();  // about the unknown reason
}

// All players who have chosen a team are on the same one, and the last to join stays there.
TEST_F(RoundsOfTheOther, AnotherPlayerChangesTeamsIfTheLastOneDoesNot) {
    Realtime::Table result;
    RoomProps::WriteWinTeam(result, WinTeam(Team::Ct, nullptr, 0));
    other.client.SetRoomProperties(result);
    LeadInto(StateIds::RoundEnding);
    const Team side = GameController::LocalTeam();
    ASSERT_NE(side, Team::None);
    Guest idler;
    idler.client.Connect(address, Realtime::DefaultPort, "", "test");
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return idler.client.Update(), condition(); });
    };
    ASSERT_TRUE(play([&] { return idler.client.IsConnected(); }));
    idler.client.JoinRoom("his");
    ASSERT_TRUE(play([&] { return idler.client.InRoom(); }));
    idler.client.SetPlayerProperties(idler.client.LocalPlayer(), {{PlayerProps::TeamKey, side}});
    ASSERT_TRUE(
        play([&] { return PlayerProps::FilterByTeam(RoomService::Players(), side, false).size() == 2; }));
    const auto isArmed = [&] {
        const auto& player = GameController::Instance()->LocalPlayer();
        return player && player->WeaponryController()->HasWeapon(Inventory::WeaponId::M4);
    };
    LeadInto(StateIds::RoundStarting);
    ASSERT_TRUE(play([&] { return bool(GameController::Instance()->LocalPlayer()); }));
    GameController::Instance()->GiveWeapon(Inventory::WeaponId::M4);  // bought
    LeadInto(StateIds::RoundStarting, 14);                            // it should have ended 6 s ago
    EXPECT_TRUE(play([&] { return GameController::LocalTeam() == TeamExtensions::Opposite(side); }));
    EXPECT_TRUE(play(isArmed)) << "the player lost a bought weapon when changing teams";
}

// As after a restart of the room server.
TEST_F(GameManagerTest, PlayersWhoseRoomIsGoneJoinAnotherOne) {
    FollowTheOthersMatch();
    const Ref<GameController> former = GameController::Instance();
    server.reset();
    server = std::make_unique<Realtime::Server>(Realtime::Server::Options{address});
    ASSERT_TRUE(PlayUntil([&] { return !former && IsPlaying(); }));
    EXPECT_NE(RoomService::CurrentRoom().name, "his");
    EXPECT_EQ(ends, std::vector<std::string>());
}

/// A match whose scene cannot be read. The player comes from the menu, or from another match.
class BrokenScene : public GameManagerTest, public testing::WithParamInterface<bool> {};

TEST_P(BrokenScene, ThePlayerReturnsToTheMenuAndIsToldWhy) {
    const bool hasPlayed = GetParam();
    if (hasPlayed) TakeOverFromTheOther();
    world.SetSceneReader([](const std::string& name, World&, const std::shared_ptr<Scene>&) {
        throw AssetError("a mistake in " + name);
    });
    hasPlayed ? GameManager::Instance()->JoinAnotherMatch() : FollowTheOther();
    ASSERT_TRUE(PlayUntil([&] { return !ends.empty(); }));
    EXPECT_EQ(ends, std::vector{*LocalizationTerms::Category9::Text1()});
    EXPECT_FALSE(ServiceScreens::LeaveMatch);
    EXPECT_FALSE(RoomService::Client().IsConnected());
    Journal::TakeErrors();
}
INSTANTIATE_TEST_SUITE_P(HasPlayed, BrokenScene, testing::Bool());

// --- The search for another match ---

class TakenToOthers : public GameManagerTest, public testing::WithParamInterface<bool> {};

TEST_P(TakenToOthers, ASearchWithoutANetworkEndsByItselfOrWithEscape) {
    const bool pressesEscape = GetParam();
    Finish(RoomOperations::Connect(address, Realtime::DefaultPort, "", "test"));
    Finish(RoomOperations::CreateRoom("his", Options(), {"test"}, {}));
    Start();
    ASSERT_TRUE(PlayUntil(IsPlaying));
    int closings = 0;
    GameController::Instance()->MatchClosing().AddListener([&](const MatchClosingArgs&) { closings++; });
    GameManager::Instance()->JoinAnotherMatch();
    EXPECT_TRUE(GameController::Instance()->Controls()->IsInputLocked());
    server.reset();
    const float start = Clock::Time(), patience = pressesEscape ? 10 : 40;
    while (ends.empty() && Clock::Time() < start + patience) {
        if (pressesEscape) Input::Feed(Engine::Key::Escape, Clock::FrameCount() % 2 == 0);
        // Escape works after 3 seconds of the game's time, before the search fails.
        Frame(1, pressesEscape ? 0.5f : 0.1f);
        if (!pressesEscape) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    ASSERT_TRUE(PlayUntil([&] { return !ends.empty(); }));
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0] == "without a reason", pressesEscape) << ends[0];
    EXPECT_EQ(closings, 1) << "the match was not closed exactly once";
}
INSTANTIATE_TEST_SUITE_P(Ways, TakenToOthers, testing::Bool());

// --- With the player service and the backend ---

/// The player has signed in to both services, as in real matches.
class LostServiceTest : public GameManagerTest {
  protected:
    LostServiceTest() {
        Device::Current().dataFolder = Device::Current().cacheFolder = folder;
        CredentialStore::SetDesktop(nullptr);
        const AccountCredential credential{"mine", "password"};
        credential.Save();
        StartPlayersService();
        StartBackend();
        skerrow = SceneObject::CreateWith<Skerrow>("Skerrow");
        skerrow->Connect();
        Brannic::BrannicEngineApi::Init();
        Finish(Brannic::BrannicClient::Instance()->AuthenticateAsync(
            std::make_shared<Brannic::TokenCredential>(credential.LoginText())));
        EXPECT_TRUE(PlayUntil([&] { return IsSignedIn(); }));
    }
    ~LostServiceTest() override {
        Brannic::BrannicClient::Shutdown();
        RemoveFolder(folder);
    }
    void TearDown() override { EXPECT_EQ(Journal::TakeErrors(), std::vector<std::string>()); }

    void StartPlayersService() {
        players = std::make_unique<Servers::PlayerServer>(
            store, Servers::PlayerServer::Settings{
                       .host = address,
                       .port = 0,
                       .banned = {"Rude"},
                       .isInRoom = [](const std::string&, Servers::AccountId) { return true; }});
        ServiceAddress::Current().webSocketPort = players->Port();
    }
    void StartBackend() {
        backend = std::make_unique<Servers::BackendServer>(store, Servers::BackendServer::Settings{address});
    }
    bool IsSignedIn() const { return skerrow->IsConnected() && skerrow->Profile().IsLoaded(); }
    /// Expects the player to be in the same match as before, without having been asked anything.
    void ExpectToPlayOn() {
        ASSERT_TRUE(PlayUntil([&] { return IsPlaying() && IsSignedIn(); }));
        EXPECT_EQ(RoomService::CurrentRoom().name, "his");
        EXPECT_EQ(ends, std::vector<std::string>());
        EXPECT_TRUE(SceneObject::FindAllAnywhere<Dialog>().empty());
    }

    /// Returns the party member who plays in the room.
    std::unique_ptr<Servers::TestPlayer> JoinAPartyThatPlaysIn(const std::string& room) {
        auto ann = Servers::TestPlayer::SignedIn(ServiceAddress::Current().WebSocket(), "ann");
        ann->Send({{"kind", "createLobby"}});
        ann->Send({{"kind", "enterMatch"}, {"value", "fra%" + room}});
        std::string lobby;
        EXPECT_TRUE(PlayUntil([&] {
            lobby = store.Players().Get(std::stoi(ann->id)).lobby;
            return !lobby.empty();
        }));
        Finish(skerrow->Request({{"kind", "joinLobby"}, {"id", lobby}}));
        return ann;
    }
    /// Kicks the player and returns the name of the room in which they play next.
    std::string RoomAfterAKick(const std::vector<Guest*>& others) {
        other.client.CloseConnection(
            other.client.FindPlayer(RoomService::Client().LocalPlayer()->ActorNumber()));
        const Ref<GameController> former = GameController::Instance();
        EXPECT_TRUE(PlayUntil([&] {
            for (Guest* const guest : others) guest->client.Update();
            return !former && RoomService::Client().IsMessageQueueRunning();
        }));
        return RoomService::CurrentRoom().name;
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    Servers::Store store{folder / "players.sqlite"};
    std::unique_ptr<Servers::PlayerServer> players;
    std::unique_ptr<Servers::BackendServer> backend;
    Ref<Skerrow> skerrow;
};

TEST_F(LostServiceTest, TheMasterKicksOnlyPlayersWhomTheServiceRefuses) {
    TakeOverFromTheOther();
    Guest kind, rude;
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return kind.client.Update(), rude.client.Update(), condition(); });
    };
    const auto enter = [&](Realtime::Client& client, const std::string& name) {
        client.SetNickName(name);
        client.Connect(address, Realtime::DefaultPort, "", "test");
        ASSERT_TRUE(play([&] { return client.IsConnected(); }));
        client.JoinRoom("his");
        // The player may already have been kicked.
        ASSERT_TRUE(play([&] { return client.InRoom() || !client.IsConnected(); }));
    };
    enter(kind.client, "Kind");
    enter(rude.client, "Rude");
    EXPECT_TRUE(play([&] { return !rude.client.IsConnected(); }));
    EXPECT_TRUE(kind.client.InRoom());
}

TEST_F(LostServiceTest, AMasterThatLosesThePlayerServiceIsReplaced) {
    TakeOverFromTheOther();
    other.client.ReconnectAndRejoin();
    ASSERT_TRUE(PlayUntil([&] { return other.client.InRoom(); }));
    ASSERT_FALSE(other.client.IsMaster());
    players.reset();
    const float start = Clock::Time();
    ASSERT_TRUE(PlayUntil([&] { return other.client.IsMaster(); }));
    EXPECT_LT(Clock::Time() - start, 5);  // seconds
    StartPlayersService();
    ExpectToPlayOn();
}

TEST_F(LostServiceTest, PlayersWhoLoseOnlyThePlayerServiceMissNoState) {
    FollowTheOthersMatch();
    PlayerProps::AddScore(GameController::GetLocalRoomPlayer(), 3);
    players.reset();
    ASSERT_TRUE(PlayUntil([&] { return !skerrow->IsConnected(); }));
    Frame(2);  // lets the match notice it
    LeadInto(StateIds::Starting);
    EXPECT_TRUE(PlayUntil([] { return GameController::Instance()->CurrentStateId() == StateIds::Starting; }));
    EXPECT_FALSE(skerrow->IsConnected());
    EXPECT_EQ(PlayerProps::GetScore(GameController::GetLocalRoomPlayer()), 0)
        << "points from the warm-up still count";
    StartPlayersService();
    ExpectToPlayOn();
}

TEST_F(LostServiceTest, PlayersWhoseRoomIsGoneMeetAgainInANewOne) {
    FollowTheOthersMatch();
    const Ref<GameController> former = GameController::Instance();
    server.reset();
    server = std::make_unique<Realtime::Server>(Realtime::Server::Options{address});
    Guest host;
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return host.client.Update(), condition(); });
    };
    host.client.Connect(address, Realtime::DefaultPort, "", "test");
    const RoomPlayer player = RoomService::Client().LocalPlayer();
    ASSERT_TRUE(play([&] { return host.client.IsConnected() && player->ActorNumber() <= 0; }));
    host.client.CreateRoom(MeetingPlace(), Options(), {"test"});
    ASSERT_TRUE(play([&] { return !former && RoomService::Client().IsMessageQueueRunning(); }));
    EXPECT_EQ(RoomService::CurrentRoom().name, MeetingPlace());
}

TEST_F(LostServiceTest, PlayersWhoLostTheirPlaceJoinTheirPartyBeforeStrangers) {
    const auto ann = JoinAPartyThatPlaysIn("hers");
    FollowTheOthersMatch();
    Guest stranger, companion;
    OpenMatch(stranger, "a stranger's", "Quarry");
    MakeSceneObjects(stranger);
    OpenMatch(companion, "hers", "Quarry");
    EXPECT_EQ(RoomAfterAKick({&stranger, &companion}), "hers");
}

TEST_F(LostServiceTest, KickedPlayersDoNotFollowTheirPartyBack) {
    const auto ann = JoinAPartyThatPlaysIn("his");
    // The server hides the former room from this user ID. By default, each connection gets a new one.
    RoomService::Client().SetUserId("Anna");
    FollowTheOthersMatch();
    Guest stranger;
    OpenMatch(stranger, "a stranger's", "Quarry");
    MakeSceneObjects(stranger);  // without these, searches find the match for only 10 s
    EXPECT_EQ(RoomAfterAKick({&stranger}), "a stranger's");
}

TEST_F(LostServiceTest, PlayersWhoLeaveASilentMasterMeetAgain) {
    Guest host;
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return host.client.Update(), condition(); });
    };
    // The server hides the former room from this user ID. By default, each connection gets a new one.
    RoomService::Client().SetUserId("Anna");
    FollowTheOthersMatch(1000);
    host.client.Connect(address, Realtime::DefaultPort, "", "test");
    ASSERT_TRUE(play([&] { return host.client.IsConnected(); }));
    const Ref<GameController> former = GameController::Instance();
    const float start = Clock::Time();
    while (former->IsActiveAndEnabled() && Clock::Time() < start + 30) {
        UpdateOther(), host.client.Update(), Frame(1, 0.2f);
    }
    ASSERT_TRUE(play([&] { return !RoomService::Client().InRoom(); }));
    host.client.CreateRoom(MeetingPlace(), Options(), {"test"});
    ASSERT_TRUE(play([&] { return !former && RoomService::Client().IsMessageQueueRunning(); }));
    EXPECT_EQ(RoomService::CurrentRoom().name, MeetingPlace());
}

TEST_F(LostServiceTest, PlayersStayInTheMatchIfThePlayerServiceIsLostWhileLoading) {
    FollowTheOther();
    Frame(2);
    ASSERT_FALSE(RoomService::Client().IsMessageQueueRunning());
    players.reset();
    other.client.Disconnect();
    ASSERT_TRUE(PlayUntil([&] { return !skerrow->IsConnected(); }));
    StartPlayersService();
    ExpectToPlayOn();
}

/// A room with the name chosen for the next match, but without a playable match. All players know the name,
/// and whoever creates the room first can spoil it. A modified master client may also have given no name, or
/// one that is too long for any server.
struct FalseNextRoom {
    const char* title;
    size_t nameLength = 4;  // with any other length, there is no such room
    friend void PrintTo(const FalseNextRoom& room, std::ostream* text) { *text << room.title; }
};
class NextRoom : public LostServiceTest, public testing::WithParamInterface<FalseNextRoom> {};

TEST_P(NextRoom, PlayersWhoFindNoMatchThereJoinAnotherOne) {
    std::string name = "next";
    name.resize(GetParam().nameLength, 't');
    Guest thief, host;
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return thief.client.Update(), host.client.Update(), condition(); });
    };
    FollowTheOthersMatch(0, StateIds::Running);
    OpenMatch(thief, "Deathmatch-next", "nowhere");
    MakeSceneObjects(thief);
    OpenMatch(host, "refuge", "Quarry");
    MakeSceneObjects(host);

    if (!name.empty()) {
        Realtime::Table results;
        RoomProps::WriteNextRoomName(results, name);
        State::NextLevelVoteProps::WriteChosenLevel(results, "Quarry");
        other.client.SetRoomProperties(results);
    }
    const Ref<GameController> former = GameController::Instance();
    LeadInto(StateIds::WaitForNextGame, 1000);
    ASSERT_TRUE(play([&] { return !former && IsPlaying(); }));
    EXPECT_EQ(RoomService::CurrentRoom().name, "refuge");
    EXPECT_EQ(ends, std::vector<std::string>());
    if (name.empty()) Journal::TakeErrors();  // about what the room lacks
}
INSTANTIATE_TEST_SUITE_P(Rooms, NextRoom,
                         testing::Values(FalseNextRoom{"WithoutAName", 0}, FalseNextRoom{"OnAnUnknownLevel"},
                                         FalseNextRoom{"WithALongName", 50'000}));

/// An idler who joins a room but never plays. With one in each room, the players who wait there would never
/// meet. The idler chooses no team, or the player's own.
class IdleCompany : public LostServiceTest, public testing::WithParamInterface<bool> {};

TEST_P(IdleCompany, PlayersLeaveIdleCompanyForOthers) {
    const bool joinsPlayersTeam = GetParam();
    Guest host, idler;
    OpenMatch(host, "refuge", "Quarry");
    MakeSceneObjects(host);
    host.client.SetMessageQueueRunning(false);
    host.client.SetMessageQueueRunning(true);  // the host has loaded the match
    TakeOverFromTheOther();
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return host.client.Update(), idler.client.Update(), condition(); });
    };
    idler.client.Connect(address, Realtime::DefaultPort, "", "test");
    ASSERT_TRUE(play([&] { return idler.client.IsConnected(); }));
    idler.client.JoinRoom("his");
    ASSERT_TRUE(play([&] { return idler.client.InRoom() && RoomService::Client().HasBetterRoom(); }));
    if (joinsPlayersTeam) {
        idler.client.SetPlayerProperties(idler.client.LocalPlayer(),
                                         {{PlayerProps::TeamKey, GameController::LocalTeam()}});
    }

    const Ref<GameController> former = GameController::Instance();
    const float start = Clock::Time();
    const auto waitFor = [&](float seconds) {
        while (former->IsActiveAndEnabled() && Clock::Time() < start + seconds) {
            idler.client.Update(), host.client.Update(), Frame(1, 0.2f);
        }
    };
    waitFor(5);
    EXPECT_TRUE(former->IsActiveAndEnabled())
        << "the player left before the other one had time to choose a team";
    waitFor(20);
    ASSERT_TRUE(play([&] { return !former && IsPlaying(); }));
    EXPECT_EQ(RoomService::CurrentRoom().name, "refuge");
    EXPECT_EQ(ends, std::vector<std::string>());
}
INSTANTIATE_TEST_SUITE_P(JoinsThePlayersTeam, IdleCompany, testing::Bool());

/// A newcomer who joins a player waiting for others.
class Newcomer : public LostServiceTest {
  protected:
    void SetUp() override {
        Finish(RoomOperations::Connect(address, Realtime::DefaultPort, "", "test"));
        Finish(RoomOperations::CreateRoom("his", Options(), {"test"}, expected));
        Start();
        ASSERT_TRUE(PlayUntil(IsPlaying));
        match = GameController::Instance();
    }
    /// Opens another match that is waiting for players, and waits until the player knows about it.
    void OpenRefuge() {
        OpenMatch(host, "refuge", "Quarry");
        MakeSceneObjects(host);
        host.client.SetRoomProperties({{RoomProps::StateKey, StateIds::WaitingForPlayers}});
        host.client.SetMessageQueueRunning(false);
        host.client.SetMessageQueueRunning(true);  // the host has loaded the match
        ASSERT_TRUE(PlayUntil([] { return RoomService::Client().HasBetterRoom(); }));
    }
    bool PlayUntil(const std::function<bool()>& condition) {
        return LostServiceTest::PlayUntil([&] { return host.client.Update(), condition(); });
    }
    void Come(Guest& guest, const std::string& room) {
        const auto play = [&](const std::function<bool()>& condition) {
            return PlayUntil([&] { return guest.client.Update(), condition(); });
        };
        if (!guest.client.IsConnected()) guest.client.Connect(address, Realtime::DefaultPort, "", "test");
        ASSERT_TRUE(play([&] { return guest.client.IsConnected() && !guest.client.InRoom(); }));
        guest.client.JoinRoom(room);
        ASSERT_TRUE(play([&] { return guest.client.InRoom(); }));
    }
    void ChooseAfter(float seconds) {
        Wait(seconds);
        other.client.SetPlayerProperties(
            other.client.LocalPlayer(),
            {{PlayerProps::TeamKey, TeamExtensions::Opposite(GameController::LocalTeam())}});
    }
    void Wait(float seconds) {
        for (const float end = Clock::Time() + seconds; Clock::Time() < end;) {
            UpdateOther(), host.client.Update(), Frame(1, 0.2f);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));  // messages need time to arrive
        }
    }
    static bool HasBegun() {
        return IsPlaying() && GameController::Instance()->CurrentStateId() >= StateIds::Warmup;
    }

    Guest host;
    Ref<GameController> match;
    Realtime::Texts expected;
};

TEST_F(Newcomer, ThePlayerWaitsForANewcomerIfThereIsNoOtherMatch) {
    Come(other, "his");
    ChooseAfter(60);
    EXPECT_TRUE(PlayUntil(HasBegun));
    EXPECT_EQ(RoomService::CurrentRoom().name, "his");
}

TEST_F(Newcomer, ThePlayerWaitsLongerForANewcomerTheNextTime) {
    Come(other, "his");
    OpenRefuge();
    Wait(12);
    ASSERT_TRUE(PlayUntil([&] { return !match && IsPlaying(); }));
    ASSERT_EQ(RoomService::CurrentRoom().name, MeetingPlace());
    other.client.LeaveRoom();
    Come(other, MeetingPlace());
    ASSERT_TRUE(PlayUntil([] { return RoomService::Client().HasBetterRoom(); }));
    ChooseAfter(12);
    EXPECT_TRUE(PlayUntil(HasBegun));
    EXPECT_EQ(RoomService::CurrentRoom().name, MeetingPlace());
}

// The player's friends have left the party, or never joined.
TEST_F(Newcomer, PlayersAloneInTheirPartyDoNotWaitForAnIdleNewcomer) {
    namespace Protocol = ServiceProtocol;
    Finish(skerrow->Request(JsonMap{{Protocol::Key::Kind, Protocol::Request::CreateLobby}}));
    ASSERT_TRUE(PlayUntil([&] { return skerrow->IsInLobby(); }));
    Come(other, "his");
    OpenRefuge();
    Wait(12);
    EXPECT_TRUE(PlayUntil([&] { return !match && IsPlaying(); }));
}

TEST_F(Newcomer, NewcomersWhoTakeTurnsDoNotHoldThePlayerUp) {
    Come(other, "his");
    OpenRefuge();
    Guest second;
    Guest* const turns[] = {&other, &second};
    // On a busy machine, the next match may already have loaded.
    const auto isThere = [&] { return match && match->IsActiveAndEnabled(); };
    for (int i = 1; i < 7 && isThere(); ++i) {
        Come(*turns[i % 2], "his");
        turns[(i + 1) % 2]->client.LeaveRoom();
        Wait(3);
    }
    EXPECT_FALSE(isThere());
    EXPECT_TRUE(PlayUntil([&] { return !match && IsPlaying(); }));
}

/// A player who closed the game on the way from the last match.
class MissingStranger : public Newcomer {
  protected:
    MissingStranger() { expected = {"stranger"}; }
};

TEST_F(MissingStranger, ThePlayerDoesNotWaitForAMissingStrangerWhileOthersPlay) {
    Come(other, "his");
    OpenRefuge();
    other.client.LeaveRoom();
    Come(other, "refuge");
    other.client.SetMessageQueueRunning(false);
    other.client.SetMessageQueueRunning(true);
    Wait(15);
    EXPECT_FALSE(match && match->IsActiveAndEnabled());
    EXPECT_TRUE(PlayUntil([&] { return !match && IsPlaying(); }));
}

/// Modes with quick respawns, and what the other player does there: joins a team, joins none, or leaves.
class IdleOpponents : public LostServiceTest, public testing::WithParamInterface<const char*> {};

TEST_P(IdleOpponents, PlayersLeaveIdleOpponentsForOthers) {
    const std::vector<std::string> words = Split(GetParam(), ":");
    mode = words[0];
    const std::string way = words[1];
    Guest host;
    OpenMatch(host, "refuge", "Quarry");
    MakeSceneObjects(host);
    if (mode == "ArmsRace") host.client.InstantiateRoomObject("ArmsRaceRpcHelper", {}, {});
    host.client.SetMessageQueueRunning(false);
    host.client.SetMessageQueueRunning(true);  // the host has loaded the match
    TakeOverFromTheOther();
    other.client.ReconnectAndRejoin();
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return host.client.Update(), condition(); });
    };
    ASSERT_TRUE(play([&] { return other.client.InRoom(); }));
    if (way == "WithATeam") {
        other.client.SetPlayerProperties(
            other.client.LocalPlayer(),
            {{PlayerProps::TeamKey, TeamExtensions::Opposite(GameController::LocalTeam())}});
    }
    RoomService::Client().SetRoomProperties({{RoomProps::StateKey, StateIds::Running}});
    const Ref<GameController> former = GameController::Instance();
    ASSERT_TRUE(play([&] {
        return former->CurrentStateId() == StateIds::Running && RoomService::Client().HasBetterRoom();
    }));
    if (way == "Gone") other.client.LeaveRoom();

    const float end = Clock::Time() + (way == "Gone" ? 5 : 40);
    while (former->IsActiveAndEnabled() && Clock::Time() < end) {
        UpdateOther(), host.client.Update(), Frame(1, 0.2f);
    }
    EXPECT_TRUE(former->IsActiveAndEnabled()) << "the player left opponents who might have come back";
    // If the opponents stay, the wait starts once the server has found the refuge, which takes real time.
    float foundAt = Clock::Time(), leftAt = foundAt;
    ASSERT_TRUE(play([&] {
        if (former && former->IsActiveAndEnabled()) {
            if (!RoomService::Client().HasBetterRoom()) foundAt = Clock::Time();
            Frame(1, 0.2f);
            leftAt = Clock::Time();
        }
        return !former && IsPlaying();
    }));
    EXPECT_LT(leftAt - foundAt, 70);  // seconds
    EXPECT_EQ(RoomService::CurrentRoom().name, "refuge");
}
INSTANTIATE_TEST_SUITE_P(Modes, IdleOpponents,
                         testing::Values("Deathmatch:WithATeam", "ArmsRace:WithoutATeam", "Deathmatch:Gone"));

// Nobody is playing elsewhere, and an arms race only ends when somebody wins it.
TEST_F(LostServiceTest, TheLastPlayerToJoinChangesTeamsWhenAllOpponentsHaveLeft) {
    mode = "ArmsRace";
    TakeOverFromTheOther();
    other.client.ReconnectAndRejoin();
    ASSERT_TRUE(PlayUntil([&] { return other.client.InRoom(); }));
    const Team side = GameController::LocalTeam();
    other.client.SetPlayerProperties(other.client.LocalPlayer(), {{PlayerProps::TeamKey, side}});
    RoomService::Client().SetRoomProperties({{RoomProps::StateKey, StateIds::Running}});
    ASSERT_TRUE(PlayUntil([&] { return Frame(1, 0.2f), GameController::LocalTeam() != side; }));
    EXPECT_TRUE(PlayUntil([] { return bool(GameController::Instance()->LocalPlayer()); }));
    EXPECT_EQ(PlayerProps::GetDeaths(GameController::GetLocalRoomPlayer()), 0)
        << "changing teams counted as a death";
}

// Players cannot move before a round, and it does not begin until somebody joins.
TEST_F(LostServiceTest, PlayersLeftAloneBeforeARoundAreTakenToOthers) {
    mode = "Defuse";
    Guest host;
    host.client.SetObjectPool(&host);
    OpenMatch(host, "refuge", "Quarry");
    MakeSceneObjects(host);
    MakeRoundObjects(host);
    host.client.SetMessageQueueRunning(false);
    host.client.SetMessageQueueRunning(true);  // the host has loaded the match
    host.client.SetRoomProperties({{RoomProps::StateKey, StateIds::RoundRunning}});
    other.client.SetObjectPool(&other);
    FollowTheOther();
    MakeSceneObjects(other);
    MakeRoundObjects(other);
    LeadInto(StateIds::RoundStarting);
    const auto play = [&](const std::function<bool()>& condition) {
        return PlayUntil([&] { return host.client.Update(), condition(); });
    };
    ASSERT_TRUE(play(IsPlaying));
    other.client.LeaveRoom();
    const Ref<GameController> former = GameController::Instance();
    const auto view = former->GetGameView();
    ASSERT_TRUE(play([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(17));  // rounds start by real time
        return view->GetView<GameStateView>()->IsShown();
    })) << "the player is told nothing";
    const Ref<Transform> clock = view->GetView<TeamGameStatsView>()->GetTransform()->FindChild("Time");
    EXPECT_FALSE(clock->GetObject()->IsActiveSelf()) << "the clock is shown, and stands at 0:00";
    const float start = Clock::Time();
    while (former->IsActiveAndEnabled() && Clock::Time() < start + 60) host.client.Update(), Frame(1, 0.2f);
    ASSERT_TRUE(play([&] { return !former && IsPlaying(); }));
    EXPECT_EQ(RoomService::CurrentRoom().name, "refuge");
}

TEST_F(LostServiceTest, PlayersGetExperienceAndRewardsEvenIfTheMasterSkipsTheirStates) {
    FollowTheOthersMatch(0, StateIds::Running);
    PlayerProps::AddScore(RoomService::Client().LocalPlayer(), 3);
    const int earned = GameController::Instance()->GetLevelUpXp();
    EXPECT_GT(earned, 0);
    const Servers::AccountId account = std::stoll(skerrow->GetLocalPlayer()->Id());
    const int items = store.Items().Count(account);
    const int coins = store.Items().Balance(account, Servers::Currency::Coins);
    Realtime::Table results;
    RoomProps::WriteFinalPlayers(results, RoomService::Players());
    RoomProps::WriteFinalWinTeam(results, FinalWinTeam::Draw());
    other.client.SetRoomProperties(results);
    LeadInto(StateIds::WaitForNextGame);
    EXPECT_TRUE(PlayUntil([&] { return store.Accounts().Find(account)->experience == earned; }));
    EXPECT_TRUE(PlayUntil([&] {  // for the first place
        return store.Items().Count(account) > items ||
               store.Items().Balance(account, Servers::Currency::Coins) > coins;
    }));
    Journal::TakeErrors();  // about the missing next match
}

TEST_F(LostServiceTest, PlayersWhoLoseTheirPlaceAfterTheEndKeepWhatTheyEarned) {
    FollowTheOthersMatch(0, StateIds::Running);
    PlayerProps::AddScore(RoomService::Client().LocalPlayer(), 3);
    const int earned = GameController::Instance()->GetLevelUpXp();
    LeadInto(StateIds::Winners);
    const Ref<GameController> former = GameController::Instance();
    ASSERT_TRUE(PlayUntil([&] { return former->IsDecided(); }));
    server.reset();
    server = std::make_unique<Realtime::Server>(Realtime::Server::Options{address});
    ASSERT_TRUE(PlayUntil([&] { return !former && IsPlaying(); }));
    const Servers::AccountId account = std::stoll(skerrow->GetLocalPlayer()->Id());
    EXPECT_TRUE(PlayUntil([&] { return store.Accounts().Find(account)->experience == earned; }));
    Journal::TakeErrors();  // about the missing winners
}

TEST_F(LostServiceTest, PlayersWhoLoadFirstWaitForTheOwnerOfTheirParty) {
    namespace Protocol = ServiceProtocol;
    Finish(skerrow->Request(JsonMap{{Protocol::Key::Kind, Protocol::Request::CreateLobby}}));
    ASSERT_TRUE(PlayUntil([&] { return skerrow->IsInLobby(); }));
    other.client.SetUserId(skerrow->GetLobby()->OwnerId());
    other.client.SetObjectPool(&other);
    FollowTheOther();
    ASSERT_TRUE(PlayUntil([] { return RoomService::Client().IsMessageQueueRunning(); }));
    const int32_t number = RoomService::Client().LocalPlayer()->ActorNumber();
    const float start = Clock::Time();
    ASSERT_TRUE(PlayUntil([&] { return Frame(1, 0.2f), Clock::Time() > start + 15; }));
    MakeSceneObjects(other);
    LeadInto(StateIds::Warmup);
    ASSERT_TRUE(PlayUntil(IsPlaying));
    EXPECT_EQ(RoomService::Client().LocalPlayer()->ActorNumber(), number)
        << "the player left the room and came back";
}

TEST_F(LostServiceTest, ThePlayersRankIsShownUntilRewardsArrive) {
    FollowTheOthersMatch(0, StateIds::Running);
    const Ref<GameController> match = GameController::Instance();
    const auto enter = [&](uint8_t state) {
        LeadInto(state);
        ASSERT_TRUE(PlayUntil([&] { return match->CurrentStateId() == state; }));
    };
    enter(StateIds::LevelUp);
    const auto results = match->GetGameView()->GetView<UI::Final::FinalView>();
    const auto rank = results->GetResultTab<UI::Final::LevelUpView>();
    enter(StateIds::Reward);
    EXPECT_TRUE(rank->IsShown());
    RewardMessage reward;
    reward.coins = 10;
    other.client.Call(other.object, "OnRewardViaServer", {WriteMessage(reward)});
    EXPECT_TRUE(PlayUntil([&] { return !rank->IsShown(); }));
}

class LeftMatch : public LostServiceTest, public testing::WithParamInterface<std::tuple<bool, bool>> {};

TEST_P(LeftMatch, AMatchCountsOnlyIfItHasBegunAndThePlayerHasATeam) {
    const auto [hasBegun, hasTeam] = GetParam();
    isSimulated = hasTeam;
    hasBegun ? FollowTheOthersMatch() : TakeOverFromTheOther();
    Frame();
    GameManager::Instance()->Exit(false);
    ASSERT_TRUE(PlayUntil([&] { return !ends.empty(); }));
    // Requests are answered in order: by the time of this answer, the match has been counted.
    namespace Protocol = ServiceProtocol;
    Finish(MatchClaims::Claim(
        JsonMap{{Protocol::Key::Kind, Protocol::Request::MatchXp}, {Protocol::Key::Experience, 0}}));
    const Servers::AccountId account = std::stoll(skerrow->GetLocalPlayer()->Id());
    EXPECT_EQ(store.Accounts().Find(account)->matches, int(hasBegun && hasTeam));
}
INSTANTIATE_TEST_SUITE_P(Moments, LeftMatch, testing::Combine(testing::Bool(), testing::Bool()));

// Many players quit while they see the results.
TEST_F(LostServiceTest, AMatchCountsWhileItsResultsAreShown) {
    FollowTheOthersMatch(0, StateIds::Running);
    const Ref<GameController> match = GameController::Instance();
    LeadInto(StateIds::LevelUp);
    const Servers::AccountId account = std::stoll(skerrow->GetLocalPlayer()->Id());
    EXPECT_TRUE(PlayUntil([&] { return store.Accounts().Find(account)->matches == 1; }));
    EXPECT_TRUE(match && match->IsActiveAndEnabled())
        << "the match only counted because the player had left it";
}

TEST_F(LostServiceTest, PlayersAloneAfterAMatchWaitForOthersInTheNextOne) {
    FollowTheOthersMatch(0, StateIds::Running);
    const Ref<GameController> former = GameController::Instance();
    LeadInto(StateIds::WaitForNextGame, 1000);
    ASSERT_TRUE(PlayUntil([&] { return !former && IsPlaying(); }));
    EXPECT_EQ(RoomService::Players().size(), 1u);
    EXPECT_EQ(ends, std::vector<std::string>());
    Journal::TakeErrors();  // about the missing next match
}

TEST_F(LostServiceTest, PlayersReconnectToABackendThatWasLostBetweenMatches) {
    const auto client = Brannic::BrannicClient::Instance();
    backend.reset();
    ASSERT_TRUE(PlayUntil([&] { return !client->IsConnected(); }));
    StartBackend();
    TakeOverFromTheOther();
    EXPECT_TRUE(PlayUntil([&] { return client->IsConnected(); }));
    ExpectToPlayOn();
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game
