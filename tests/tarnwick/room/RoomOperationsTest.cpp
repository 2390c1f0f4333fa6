#include "tarnwick/room/RoomOperations.h"

#include "tarnwick/room/NetworkBehavior.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomFixture.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomSingleton.h"

using namespace Vornhelm::Tarnwick;

namespace {

/// A manager that every room has once.
class Bell : public SceneNetworkBehavior<Bell>, public RemoteCallReceiver {
    REFLECTED(Bell, NetworkBehavior)

  public:
    std::string events;
    int swings = 0;

    void Ring(int32_t times, const Realtime::MessageInfo& info) {
        events += std::to_string(times) + (IsFromLocalPlayer(info) ? "own " : "other ");
    }
    void Swing(float, const Vector3&, const Quaternion&) { swings++; }
    void Mute(const std::string& by) { events += "muted by " + by + " "; }
    void Touch(int32_t viewId) { events += "touched by " + std::to_string(viewId) + " "; }
    void Break() { throw InvalidOperationError("it is made of iron"); }
    void Melt() {}
    const RemoteCalls& GetRemoteCalls() const override {
        static const auto& calls = *new RemoteCalls{{"Ring", &Bell::Ring, CallableBy::Anybody},
                                                    {"Swing", &Bell::Swing, CallableBy::Anybody},
                                                    {"Mute", &Bell::Mute, CallableBy::Master},
                                                    {"Touch", &Bell::Touch, CallableBy::OwnerOfArgument},
                                                    {"Break", &Bell::Break, CallableBy::Anybody}};
        return calls;
    }

  protected:
    void PostInitialize(const Realtime::List& data) override { events = data.at(0).As<std::string>(); }
};
FIELDS(Bell)

template <class Operation, class... Arguments>
constexpr bool compiles = requires(NetworkView& view, Operation operation, const Arguments&... arguments) {
    view.Call(operation, arguments...);
    view.CallBuffered(operation, arguments...);
};
static_assert(compiles<decltype(&Bell::Ring), int32_t>);
static_assert(compiles<decltype(&Bell::Ring), uint8_t>);
static_assert(compiles<decltype(&Bell::Mute), char[4]>);
static_assert(compiles<decltype(&Bell::Swing), float, Vector3, Quaternion>);
static_assert(compiles<decltype(&Bell::Break)>);
static_assert(!compiles<decltype(&Bell::Ring)>);
static_assert(!compiles<decltype(&Bell::Ring), int32_t, int32_t>);
static_assert(!compiles<decltype(&Bell::Ring), double>);
static_assert(!compiles<decltype(&Bell::Ring), std::string>);
static_assert(!compiles<decltype(&Bell::Swing), double, Vector3, Quaternion>);
static_assert(!compiles<decltype(&Bell::Swing), float, Vector3>);

class Ear : public RoomSingleton<Ear> {
    REFLECTED(Ear, RoomSingleton<Ear>)

  public:
    int entered = 0;
    void OnPlayerEntered(const RoomPlayer&) override {
        entered++;
        throw KeyNotFoundError("an error in one target must not affect the next one");
    }
};
FIELDS(Ear)

class Rooms : public RoomTest {};

}  // namespace

TEST_F(Rooms, CanBeCreatedJoinedAndLeft) {
    EnterRoom("room");
    EXPECT_EQ(RoomService::Client().CurrentRoom()->name, "room");
    Finish(RoomOperations::LeaveRoom());
    EXPECT_FALSE(RoomService::Client().InRoom());
    Finish(RoomOperations::LeaveRoom());
    Finish(RoomOperations::Disconnect());
    Finish(RoomOperations::Disconnect());
    Frame();
    EXPECT_TRUE(RoomCallbackDispatch::Targets().IsEmpty()) << "ended operations still listen";
}

TEST_F(Rooms, EachFailureHasItsOwnError) {
    EXPECT_EQ(FailureOf(RoomOperations::JoinRoom("room", {}, true)), "WrongPeerStateException");
    EXPECT_EQ(FailureOf(RoomOperations::ReconnectAndRejoin(true)), "RoomRejoinRefusedException");
    Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
    try {
        Finish(RoomOperations::JoinRoom("nowhere", {}, true));
        FAIL();
    } catch (const Room::RoomJoinFailedException& error) {
        EXPECT_EQ(error.Code(), int16_t(Realtime::RoomErrorCode::GameDoesNotExist));
    }
    Finish(RoomOperations::Disconnect());
    EXPECT_EQ(FailureOf(RoomOperations::Connect("127.0.0.1", 1, "", Version)), "RoomConnectFailedException");
}

TEST_F(Rooms, HaveManagersThatCheckWhoCallsThem) {
    EnterRoom("room");
    NetworkObjectPool pool;
    pool.RegisterPrefab<Bell>();
    RoomService::Client().SetObjectPool(&pool);
    EXPECT_FALSE(Bell::HasInstance());
    SceneObject::CreateWith<Ear>("starter")->StartRoutine(Bell::InstantiationRoutine({"set up "}));
    ASSERT_TRUE(Bell::HasInstance());
    EXPECT_TRUE(Bell::Instance()->GetObject()->IsActive());

    Ear::Instance();
    Guest guest;
    LetIn(guest);
    ASSERT_TRUE(PlayUntil(guest, [&] { return guest.object.ViewId() != 0; }));
    EXPECT_EQ(Ear::Instance()->entered, 1);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);

    const auto view = Bell::Instance()->NetworkView();
    view->Call(&Bell::Ring, 1);
    view->Call(&Bell::Mute, "ann");
    PlayUntil(guest, [&] { return Bell::Instance()->events.ends_with("ann "); });
    guest.client.Call(guest.object, "Mute", {"nobody"});
    guest.client.Call(guest.object, "Touch", {1001});
    guest.client.Call(guest.object, "Touch", {2001});
    guest.client.Call(guest.object, "Ring", {2});
    EXPECT_TRUE(PlayUntil(guest, [&] { return Bell::Instance()->events.ends_with("other "); }));
    EXPECT_EQ(Bell::Instance()->events, "set up 1own muted by ann touched by 2001 2other ");
    EXPECT_EQ(Journal::TakeErrors(), std::vector<std::string>());
    EXPECT_THROW(view->Call(&Bell::Melt), KeyNotFoundError);
    Finish(RoomOperations::Disconnect());
}

TEST_F(Rooms, LogBadCallsWithTheirReasonsUpToALimit) {
    EnterRoom("room");
    NetworkObjectPool pool;
    pool.RegisterPrefab<Bell>();
    RoomService::Client().SetObjectPool(&pool);
    SceneObject::CreateWith<Ear>("starter")->StartRoutine(Bell::InstantiationRoutine({""}));
    Guest guest;
    LetIn(guest);
    ASSERT_TRUE(PlayUntil(guest, [&] { return guest.object.ViewId() != 0; }));
    guest.client.Call(guest.object, "Ring", {1.5});
    guest.client.Call(guest.object, "Ring", {});
    guest.client.Call(guest.object, "Break", {});
    guest.client.Call(guest.object, "Unknown", {});
    for (int i = 0; i < 100; i++) guest.client.Call(guest.object, "Unknown", {});
    guest.client.Call(guest.object, "Ring", {3});
    EXPECT_TRUE(PlayUntil(guest, [&] { return Bell::Instance()->events == "3other "; }));
    const auto errors = Journal::TakeErrors();
    ASSERT_GE(errors.size(), 4u);
    EXPECT_LT(errors.size(), 40u);
    const std::string caller = " of Bell (view 1), called by player 2: ";
    EXPECT_EQ(errors[0], "Ring" + caller + "InvalidCastError: a value of type double was read as int");
    EXPECT_EQ(errors[1], "Ring" + caller + "ArgumentError: 0 arguments came instead of 1");
    EXPECT_EQ(errors[2], "Break" + caller + "InvalidOperationError: it is made of iron");
    EXPECT_EQ(errors[3], "Unknown" + caller + "there is no such remote call");
    Finish(RoomOperations::Disconnect());
}

// All players can create objects of their own, with any name. Only the master client can create the room's.
TEST_F(Rooms, DoNotLetPlayersReplaceTheirManagers) {
    EnterRoom("room");
    NetworkObjectPool pool;
    pool.RegisterPrefab<Bell>();
    Realtime::Client& client = RoomService::Client();
    client.SetObjectPool(&pool);
    Guest guest;
    LetIn(guest);
    const auto steal = [&](const char* mark) {
        guest.client.Instantiate("Bell", {}, {}, 0, {"stolen "});
        guest.client.SetPlayerProperties(guest.client.LocalPlayer(), {{mark, true}});
        return PlayUntil(guest, [&] {
            const auto thief = client.FindPlayer(2);
            return thief && thief->Properties()->Has(mark);
        });
    };

    ASSERT_TRUE(steal("before"));
    EXPECT_FALSE(Bell::HasInstance());
    SceneObject::CreateWith<Ear>("starter")->StartRoutine(Bell::InstantiationRoutine({"set up "}));
    ASSERT_TRUE(steal("after"));
    EXPECT_EQ(Bell::Instance()->events, "set up ");
    EXPECT_EQ(Bell::Instance()->NetworkView()->OwnerActorNumber(), 0);
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
    Finish(RoomOperations::Disconnect());
}

// A NaN or an infinity would spread to everything that is computed from it.
TEST_F(Rooms, RefuseCallsWithNumbersThatAreNotFinite) {
    const auto bell = SceneObject::CreateWith<Bell>("bell");
    const auto swing = [&](float speed, const Vector3& axis, const Quaternion& rotation) {
        bell->GetRemoteCalls().Find("Swing")->run(*bell, {speed, axis, rotation}, {});
    };
    const float nan = std::nanf(""), infinity = std::numeric_limits<float>::infinity();
    EXPECT_NO_THROW(swing(-1, {1, 2, 3}, {}));
    EXPECT_THROW(swing(nan, {}, {}), ArgumentError);
    EXPECT_THROW(swing(infinity, {}, {}), ArgumentError);
    EXPECT_THROW(swing(1, {0, nan, 0}, {}), ArgumentError);
    EXPECT_THROW(swing(1, {}, {0, 0, -infinity, 1}), ArgumentError);
    EXPECT_EQ(bell->swings, 1);
}
