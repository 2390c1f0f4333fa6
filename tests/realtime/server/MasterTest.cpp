#include "HallFixture.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

using MasterTest = HallFixture;

// A modified master client could hide the room from all searches, or fill its table, and then leave.
TEST_F(MasterTest, ARoomRemainsUsableAfterItsMasterLeaves) {
    Gather();
    SendRoomMessage(Master, Visibility{false});
    for (const char* key : {"one", "two", "three", "four"}) {
        RefillAllowances();
        SendRoomMessage(Master, Properties{0, Encode(Table{{key, Engine::Bytes(250 << 10)}})});
    }
    RefillAllowances();
    hall.Close(Master, now);
    received.clear();
    SendRoomMessage(Owner, Properties{0, Encode(Table{{"results", Engine::Bytes(200 << 10)}})});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1);
    Login(10), SendRequest(10, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Count(10, MessageId::RoomEntered), 1);
}

// One silent master could keep a whole game mode waiting, because searches lead to the oldest room.
TEST_F(MasterTest, ASilentMasterIsReplacedBeforeTheMatch) {
    for (const ConnectionId client : {1, 2, 3}) {
        Login(client);
        SendRequest(client, Request(EnterRoom::Way::JoinOrCreate));
        now += 100;
    }
    SendRoomMessage(2, NickName{"Bo"});
    hall.Tick(now += 10'000);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 0)
        << "the master was replaced while everybody may be loading";
    SendRoomMessage(3, Groups());
    hall.Tick(now += 900);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 0) << "the master had no time to become ready";
    hall.Tick(now += 100);
    EXPECT_EQ(Last<MasterChanged>(3).attendance.master, 3) << "the waiting player did not become master";

    SendRoomMessage(2, Groups());
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(Count(3, MessageId::MasterChanged), 1);
        SendRoomMessage(3, NickName{"Ann"});
        hall.Tick(now += 100);
    }
    EXPECT_EQ(Last<MasterChanged>(3).attendance.master, 2)
        << "a master who was ready but did not start the match was kept";
    SendRoomMessage(2, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    EXPECT_EQ(Count(3, MessageId::Instantiation), 1);
    SendRoomMessage(1, Groups());
    hall.Tick(now += 60'000);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 2) << "the master was replaced after starting the match";
}

// A phone can ring more than once in a match.
TEST_F(MasterTest, ASilentMasterIsReplacedAgainAndAgainInARunningMatch) {
    for (const ConnectionId client : {1, 2}) {
        Login(client), SendRequest(client, Request(EnterRoom::Way::JoinOrCreate)),
            SendRoomMessage(client, Groups());
    }
    SendRoomMessage(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    for (int call = 1; call <= 4; ++call) {
        const ConnectionId other = call % 2 == 1 ? 2 : 1;  // the one who is not master
        for (int second = 0; second < 13; ++second)
            SendRoomMessage(other, NickName{"Ann"}), hall.Tick(now += 1000);
        EXPECT_EQ(Count(other, MessageId::MasterChanged), call);
    }
}

// Searches lead to a match that has begun, and everybody who joins it would wait for the silent master.
TEST_F(MasterTest, AMasterWhoInheritsAMatchAndStaysSilentIsReplaced) {
    Login(1), SendRequest(1, Request(EnterRoom::Way::Create));
    SendRoomMessage(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    for (const ConnectionId client : {2, 3})
        Login(client), SendRequest(client, Request(EnterRoom::Way::Join));
    SendRequest(1, LeaveRoom());
    ASSERT_EQ(Last<PlayerLeft>(3).attendance.master, 2);
    SendRoomMessage(3, Groups());
    hall.Tick(now += 59'900);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 0)
        << "the master was replaced by a player who was silent for just as long";
    SendRoomMessage(3, NickName{"Ann"});
    hall.Tick(now += 100);
    EXPECT_EQ(Last<MasterChanged>(3).attendance.master, 3);
}

TEST_F(MasterTest, PlayersWhoAreStillLoadingDoNotBecomeMasterOfThoseWhoPlay) {
    Gather();
    SendRoomMessage(Other, Groups());
    SendRequest(Master, LeaveRoom());
    EXPECT_EQ(Last<PlayerLeft>(Watcher).attendance.master, Other);
    SendRequest(Other, LeaveRoom());
    EXPECT_EQ(Last<PlayerLeft>(Watcher).attendance.master, Owner)
        << "the first of the players who are still loading did not become master";
}

TEST_F(MasterTest, TheMasterCanKickItself) {
    Gather();
    SendRoomMessage(Master, ClosePlayer{Master});
    EXPECT_EQ(closed[Master], DisconnectCause::DisconnectByServerLogic);
    EXPECT_EQ(Last<PlayerLeft>(Watcher).attendance.master, Owner);
    Login(Master);
    SendRequest(Master, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Failure(Master), 32760) << "a search led the kicked master back";
}

}  // namespace
