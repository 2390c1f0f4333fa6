#include "tarnwick/room/RoomOperations.h"

#include <deque>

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
    std::string heard;
    int swings = 0;

    void Ring(int32_t times, const Realtime::MessageInfo& info) {
        heard += std::to_string(times) + (IsFromLocalPlayer(info) ? "own " : "other ");
    }
    void Swing(float, const Vector3&, const Quaternion&) { swings++; }
    const RemoteCalls& GetRemoteCalls() const override {
        static const auto& calls = *new RemoteCalls{{"Ring", &Bell::Ring}, {"Swing", &Bell::Swing}};
        return calls;
    }

  protected:
    void PostInitialize(const Realtime::List& data) override { heard = data.at(0).As<std::string>(); }
};
FIELDS(Bell)

class Ear : public RoomSingleton<Ear> {
    REFLECTED(Ear, RoomSingleton<Ear>)

  public:
    int entered = 0;
    void OnPlayerEntered(const RoomPlayer&) override {
        entered++;
        throw KeyNotFoundError("one target's error is not the next one's");
    }
};
FIELDS(Ear)

/// Another player of the room, without a game around him.
struct Guest : Realtime::ObjectPool {
    struct Object : Realtime::View {};

    Guest() { client.SetObjectPool(this); }
    Realtime::View* Instantiate(const std::string&, const Vector3&, const Quaternion&) override {
        return object.ViewId() == 0 ? &object : &others.emplace_back();
    }
    void Destroy(Realtime::View&) override {}

    Object object;
    std::deque<Object> others;
    Realtime::Client client;
};

class Rooms : public RoomTest {};

}  // namespace

TEST_F(Rooms, AreCreatedJoinedAndLeft) {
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

TEST_F(Rooms, FailuresHaveTheirOwnErrors) {
    EXPECT_EQ(FailureOf(RoomOperations::JoinRoom("room", {}, true)), "WrongPeerStateException");
    EXPECT_EQ(FailureOf(RoomOperations::ReconnectAndRejoin(true)), "RoomRejoinRefusedException");
    Finish(RoomOperations::Connect("127.0.0.1", server.Port(), "", Version));
    try {
        Finish(RoomOperations::JoinRoom("nowhere", {}, true));
        FAIL();
    } catch (const Room::RoomJoinFailedException& error) {
        EXPECT_EQ(error.Code(), int16_t(Realtime::RoomError::GameDoesNotExist));
    }
    Finish(RoomOperations::Disconnect());
    EXPECT_EQ(FailureOf(RoomOperations::Connect("127.0.0.1", 1, "", Version)), "RoomConnectFailedException");
}

TEST_F(Rooms, HaveEachManagerOnceAndItsCallsReachEverybody) {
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
    guest.client.Connect("127.0.0.1", server.Port(), "", Version);
    RunUntil([&] { return guest.client.Update(), guest.client.IsConnected(); });
    guest.client.JoinRoom("room");
    ASSERT_TRUE(RunUntil(
        [&] { return guest.client.Update(), guest.object.ViewId() != 0 && Ear::Instance()->entered > 0; }));
    EXPECT_EQ(Ear::Instance()->entered, 1);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);

    Bell::Instance()->NetworkView()->Call("Ring", {1});
    guest.client.Call(guest.object, "Ring", {"wrong type"});
    guest.client.Call(guest.object, "Ring", {});
    guest.client.Call(guest.object, "Unknown", {});
    RunUntil([&] { return guest.client.Update(), Bell::Instance()->heard.find("own") != std::string::npos; });
    guest.client.Call(guest.object, "Ring", {2});
    EXPECT_TRUE(
        RunUntil([&] { return guest.client.Update(), Bell::Instance()->heard.ends_with("2other "); }));
    EXPECT_EQ(Bell::Instance()->heard, "set up 1own 2other ");
    Frame(3);
    EXPECT_EQ(Journal::TakeErrors().size(), 3u);
    Finish(RoomOperations::Disconnect());
    RoomService::Client().SetObjectPool(nullptr);
}

// A changed client can instantiate whatever name it likes, but only as an object of its player.
TEST_F(Rooms, KeepTheirManagersFromPlayers) {
    EnterRoom("room");
    NetworkObjectPool pool;
    pool.RegisterPrefab<Bell>();
    Realtime::Client& client = RoomService::Client();
    client.SetObjectPool(&pool);
    Guest guest;
    guest.client.Connect("127.0.0.1", server.Port(), "", Version);
    RunUntil([&] { return guest.client.Update(), guest.client.IsConnected(); });
    guest.client.JoinRoom("room");
    const auto steal = [&](const char* mark) {
        guest.client.Instantiate("Bell", {}, {}, 0, {"stolen "});
        guest.client.SetPlayerProperties(guest.client.LocalPlayer(), {{mark, true}});
        return RunUntil([&] {
            guest.client.Update();
            const auto thief = client.FindPlayer(2);
            return thief && thief->Properties()->Has(mark);
        });
    };
    RunUntil([&] { return guest.client.Update(), guest.client.InRoom(); });

    ASSERT_TRUE(steal("before"));
    EXPECT_FALSE(Bell::HasInstance());
    SceneObject::CreateWith<Ear>("starter")->StartRoutine(Bell::InstantiationRoutine({"set up "}));
    ASSERT_TRUE(steal("after"));
    EXPECT_EQ(Bell::Instance()->heard, "set up ");
    EXPECT_EQ(Bell::Instance()->NetworkView()->OwnerActorNumber(), 0);
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
    Finish(RoomOperations::Disconnect());
    client.SetObjectPool(nullptr);
}

// One such number would spread into positions and health, and no comparison would catch it.
TEST_F(Rooms, CallsBringNumbersOnly) {
    const auto bell = SceneObject::CreateWith<Bell>("bell");
    const auto swing = [&](float speed, const Vector3& axis, const Quaternion& rotation) {
        bell->GetRemoteCalls().Find("Swing")->call(*bell, {speed, axis, rotation}, {});
    };
    const float nan = std::nanf(""), infinity = std::numeric_limits<float>::infinity();
    EXPECT_NO_THROW(swing(-1, {1, 2, 3}, {}));
    EXPECT_THROW(swing(nan, {}, {}), ArgumentError);
    EXPECT_THROW(swing(infinity, {}, {}), ArgumentError);
    EXPECT_THROW(swing(1, {0, nan, 0}, {}), ArgumentError);
    EXPECT_THROW(swing(1, {}, {0, 0, -infinity, 1}), ArgumentError);
    EXPECT_EQ(bell->swings, 1);
}
