#include "tarnwick/game/state/GameStateMachine.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/GameRpcHelper.h"
#include "tarnwick/game/state/GameStateListener.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomCallbacks.h"
#include "tarnwick/room/RoomFixture.h"

namespace Vornhelm::Tarnwick::Game::State {
namespace {

/// Records all events in one text.
struct Diary : Component, GameStateListener {
    REFLECTED(Diary, Component)

  public:
    void OnStateMachineStarted() override { text += "started "; }
    void OnStateEntered(IGameState& state) override { text += Format("at{0} ", int(state.Id())); }
    void OnStateMachineFinished() override { text += "finished"; }
    void OnMasterSilent() override { text += "silence "; }
    std::string text;
};
FIELDS(Diary)

/// Notifies the state machine of room changes, as the match's controller does.
struct Follower : RoomBehavior {
    REFLECTED(Follower, RoomBehavior)

  public:
    void OnRoomPropertiesChanged(const Realtime::TableRef&) override { machine->OnRoomState(); }
    GameStateMachine* machine = nullptr;
};
FIELDS(Follower)

struct TestState : IGameState {
    TestState(uint8_t stateId, const Ref<Diary>& writtenTo) : id(stateId), diary(writtenTo) {}

    uint8_t Id() const override { return id; }
    void Bind(const Ref<GameController>&) override {}
    void Enter() override {
        diary->text += Format("in{0} ", int(id));
        if (fails) throw InvalidOperationError("a screen is missing");
    }
    void Tick() override { ticks++; }
    Wait GetStepDelay() const override { return Wait::Frame(); }
    void Leave() override { diary->text += Format("out{0} ", int(id)); }
    Realtime::Table CreateStateProperties() override { return {{"entered", int32_t(id)}}; }
    bool IsFinished() override { return finished; }
    Realtime::Table CreateLeaveProperties() override { return {{"left", int32_t(id)}}; }

    uint8_t id;
    Ref<Diary> diary;
    int ticks = 0;
    bool finished = false;
    bool fails = false;
};

class GameStateMachineTest : public RoomTest {
  protected:
    GameStateMachineTest() {
        machine.AddState(first);
        machine.AddState(second);
        pool.RegisterPrefab<GameRpcHelper>();
        RoomService::Client().SetObjectPool(&pool);
        Follow(machine);
    }
    ~GameStateMachineTest() override { RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(follower)); }
    /// Notifies this state machine of the room's states from now on.
    void Follow(GameStateMachine& match) {
        follower->machine = &match;
        RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(follower));
    }
    /// Creates the helper object, as a match does before its first state.
    void MakeHelper() {
        diary->StartRoutine(GameRpcHelper::InstantiationRoutine({}));
        ASSERT_TRUE(RunUntil([] { return GameRpcHelper::HasInstance(); }));
    }
    /// Joins a match whose master is the guest.
    void EnterRoomOf(Guest& master) {
        master.client.Connect("127.0.0.1", server.Port(), "", Version);
        ASSERT_TRUE(PlayUntil(master, [&] { return master.client.IsConnected(); }));
        master.client.CreateRoom("match", {.maxPlayers = 4, .playerTimeToLive = 25'000}, {});
        ASSERT_TRUE(PlayUntil(master, [&] { return master.client.InRoom(); }));
        master.client.InstantiateRoomObject("GameRpcHelper", {}, {});
        Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
        const auto joined = RoomOperations::JoinRoom("match", {}, true);
        ASSERT_TRUE(PlayUntil(master, [&] { return joined.IsCompleted() && GameRpcHelper::HasInstance(); }));
    }
    static uint8_t StateOfRoom() { return RoomProps::GetStateId(RoomService::CurrentRoom()); }

    NetworkObjectPool pool;
    Ref<Diary> diary = SceneObject::Create("Match")->AddComponent<Diary>();
    const Ref<Follower> follower = diary->GetObject()->AddComponent<Follower>();
    std::shared_ptr<TestState> first = std::make_shared<TestState>(10, diary);
    std::shared_ptr<TestState> second = std::make_shared<TestState>(30, diary);
    GameStateMachine machine{GameStateFactory::Create(10, [] { return uint8_t(30); })  //
                                 .Add(30, [] { return StateIds::Stop; }),
                             diary};
};

TEST_F(GameStateMachineTest, LeadsTheRoomFromStateToStateDespiteErrorsInThem) {
    EnterRoom("match");
    MakeHelper();
    const auto room = [](const char* key) { return (*RoomService::CurrentRoom().properties)[key]; };
    second->fails = true;
    const RoutineHandle run = diary->StartRoutine(machine.Run());
    ASSERT_TRUE(RunUntil([&] { return first->ticks > 2; }));
    EXPECT_EQ(RoomProps::GetStateId(RoomService::CurrentRoom()), 10);

    first->finished = true;
    ASSERT_TRUE(RunUntil([&] { return second->ticks > 0; }));
    EXPECT_EQ(RoomProps::GetStateId(RoomService::CurrentRoom()), 30);
    EXPECT_EQ(room("entered").As<int32_t>(), 30);
    EXPECT_EQ(room("left").As<int32_t>(), 10);

    second->finished = true;
    ASSERT_TRUE(RunUntil([&] { return !run.IsRunning(); }));
    EXPECT_EQ(diary->text, "in10 at10 started out10 in30 at30 out30 at255 finished");
    EXPECT_EQ(RoomProps::GetStateId(RoomService::CurrentRoom()), StateIds::Stop);
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u);
}

TEST_F(GameStateMachineTest, FollowsTheMasterAndTakesOverWhenTheMasterLeaves) {
    Guest master;
    EnterRoomOf(master);

    const RoutineHandle run = diary->StartRoutine(machine.Run());
    Frame(5);
    EXPECT_EQ(diary->text, "") << "started a match that only the master may start";
    first->finished = true;
    master.client.SetRoomProperties({{RoomProps::StateKey, uint8_t(10)}});
    ASSERT_TRUE(PlayUntil(master, [&] { return first->ticks > 3; })) << "left the state without the master";

    // A lost connection stops the routine. When it runs again, it continues in the room's state.
    run.Stop();
    master.client.SetRoomProperties({{RoomProps::StateKey, uint8_t(30)}});
    ASSERT_TRUE(PlayUntil(master, [] { return RoomProps::GetStateId(RoomService::CurrentRoom()) == 30; }));
    diary->StartRoutine(machine.Run());
    EXPECT_EQ(diary->text, "in10 at10 started out10 in30 at30 ");

    second->finished = true;
    master.client.LeaveRoom();
    ASSERT_TRUE(PlayUntil(master, [&] { return machine.CurrentState()->Id() == StateIds::Stop; }));
}

TEST_F(GameStateMachineTest, AMasterThatReceivesNothingStaysInTheRoomsState) {
    EnterRoom("match");
    MakeHelper();
    diary->StartRoutine(machine.Run());
    ASSERT_TRUE(RunUntil([&] { return first->ticks > 2; }));
    RoomService::Client().SetMessageQueueRunning(false);
    first->finished = true;
    Frame(30);
    EXPECT_EQ(StateOfRoom(), 10) << "changed the state while receiving nothing";
    RoomService::Client().SetMessageQueueRunning(true);
    ASSERT_TRUE(RunUntil([&] { return second->ticks > 0; }));
    EXPECT_EQ(diary->text, "in10 at10 started out10 in30 at30 ");
}

TEST_F(GameStateMachineTest, AMasterThatReconnectsContinuesInTheStateOfTheNewMaster) {
    Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
    Finish(RoomOperations::CreateRoom("match", {.playerTimeToLive = 25'000}, {}, {}));
    MakeHelper();
    Guest guest;
    LetIn(guest);
    const auto third = std::make_shared<TestState>(40, diary);
    GameStateMachine match{GameStateFactory::Create(10, [] { return uint8_t(30); })  //
                               .Add(30, StateIds::Stop)
                               .Add(40, StateIds::Stop),
                           diary};
    for (const auto& state : {first, second, third}) match.AddState(state);
    Follow(match);
    const RoutineHandle run = diary->StartRoutine(match.Run());
    first->finished = true;
    ASSERT_TRUE(PlayUntil(guest, [] { return StateOfRoom() == 30; }));

    // The client has sent the new state, but has not received the server's confirmation.
    EXPECT_EQ(diary->text, "in10 at10 started ");
    run.Stop();
    Finish(RoomOperations::Disconnect());
    ASSERT_TRUE(PlayUntil(guest, [&] { return guest.client.IsMaster(); }));
    guest.client.SetRoomProperties({{RoomProps::StateKey, uint8_t(40)}});
    const Task<> back = RoomOperations::ReconnectAndRejoin(false);
    ASSERT_TRUE(PlayUntil(guest, [&] { return back.IsCompleted(); }));
    diary->StartRoutine(match.Run());
    RoomService::Client().SetMessageQueueRunning(true);
    ASSERT_TRUE(PlayUntil(guest, [&] { return third->ticks > 0; }));
    EXPECT_EQ(diary->text, "in10 at10 started out10 in30 at30 out30 in40 at40 ");
}

TEST_F(GameStateMachineTest, AMasterThatReconnectsMissesNoState) {
    Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
    Finish(RoomOperations::CreateRoom("match", {.playerTimeToLive = 25'000}, {}, {}));
    MakeHelper();
    Guest guest;
    LetIn(guest);
    const auto freeze = std::make_shared<TestState>(StateIds::RoundStarting, diary);
    const auto ending = std::make_shared<TestState>(StateIds::RoundEnding, diary);
    GameStateMachine rounds{
        GameStateFactory::Create(StateIds::RoundStarting, [] { return StateIds::RoundEnding; })
            .Add(StateIds::RoundEnding, StateIds::RoundStarting),
        diary};
    for (const auto& state : {freeze, ending}) rounds.AddState(state);
    Follow(rounds);
    const RoutineHandle run = diary->StartRoutine(rounds.Run());
    freeze->finished = true;
    ASSERT_TRUE(PlayUntil(guest, [] { return StateOfRoom() == StateIds::RoundEnding; }));
    RoomService::Client().SetMessageQueueRunning(false);
    ASSERT_TRUE(PlayUntil(
        guest, [&] { return RoomProps::GetStateId(*guest.client.CurrentRoom()) == StateIds::RoundEnding; }));
    run.Stop();
    Finish(RoomOperations::Disconnect());
    ASSERT_TRUE(PlayUntil(guest, [&] { return guest.client.IsMaster(); }));
    guest.client.SetRoomProperties({{RoomProps::StateKey, StateIds::RoundStarting}});

    const Task<> back = RoomOperations::ReconnectAndRejoin(false);
    ASSERT_TRUE(PlayUntil(guest, [&] { return back.IsCompleted(); }));
    diary->StartRoutine(rounds.Run());
    RoomService::Client().SetMessageQueueRunning(true);
    // Players are paid when they enter RoundEnding, so this client must not skip it.
    ASSERT_TRUE(PlayUntil(guest, [&] { return diary->text.ends_with("in22 at22 "); })) << diary->text;
    EXPECT_EQ(diary->text, "in22 at22 started out22 in101 at101 out101 in22 at22 ");
}

TEST_F(GameStateMachineTest, BecomingMasterWhileLoadingWritesNoResultTwice) {
    EnterRoom("match");
    MakeHelper();
    RoomService::Client().SetRoomProperties({{RoomProps::StateKey, uint8_t(30)}, {"entered", 1}});
    diary->StartRoutine(machine.Run());
    ASSERT_TRUE(RunUntil([&] { return second->ticks > 0; }));
    EXPECT_EQ((*RoomService::CurrentRoom().properties)["entered"].As<int32_t>(), 1);
}

TEST_F(GameStateMachineTest, ReportsWhenTheMasterDoesNotContinue) {
    Guest master;
    EnterRoomOf(master);
    master.client.SetRoomProperties({{RoomProps::StateKey, uint8_t(10)}});
    diary->StartRoutine(machine.Run());
    ASSERT_TRUE(PlayUntil(master, [&] { return first->ticks > 0; }));
    const auto play = [&](int seconds) {
        for (int i = 0; i < seconds; i++) master.client.Update(), Frame(1, 1);
    };
    play(30);
    first->finished = true;
    play(15);
    EXPECT_EQ(diary->text, "in10 at10 started ");
    RoomService::Client().SetMessageQueueRunning(false);
    play(20);
    EXPECT_EQ(diary->text, "in10 at10 started ") << "reported the master though this client receives nothing";
    RoomService::Client().SetMessageQueueRunning(true);
    EXPECT_TRUE(PlayUntil(master, [&] { return diary->text == "in10 at10 started silence "; }));
}

TEST_F(GameStateMachineTest, InvalidStatesAndTimesAreIgnored) {
    Guest master;
    EnterRoomOf(master);
    master.client.SetRoomProperties({{RoomProps::StateKey, uint8_t(30)}});
    diary->StartRoutine(machine.Run());
    ASSERT_TRUE(PlayUntil(master, [&] { return second->ticks > 0; }));
    for (const Realtime::Value& value :
         std::vector<Realtime::Value>{nullptr, "soon", uint8_t(77), std::nan(""), 1e300}) {
        master.client.SetRoomProperties(
            {{RoomProps::StateKey, value}, {RoomProps::StateStartTimeKey, value}});
        ReceiveFrom(master);
        const int before = second->ticks;
        Frame(3);
        EXPECT_GT(second->ticks, before) << Realtime::ToText(value);
        EXPECT_NEAR(GameRpcHelper::StateTime(), 0, 0.1) << Realtime::ToText(value);
    }
    EXPECT_EQ(diary->text, "in30 at30 started ");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::State
