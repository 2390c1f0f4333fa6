#include "HallFixture.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

using HallTest = HallFixture;

TEST_F(HallTest, ClientsThatDoNotLogInAreDisconnected) {
    hall.Open(1, "home", now);
    SendRequest(1, EnterLobby());
    EXPECT_TRUE(closed.contains(1));
    hall.Open(2, "home", now);
    hall.Tick(now += 5001);
    EXPECT_EQ(closed[2], DisconnectCause::DisconnectByServerTimeout)
        << "a client that sends nothing was not disconnected for its silence";
}

TEST_F(HallTest, AFullServerReportsTheReason) {
    for (ConnectionId client = 1; client <= 13; ++client) Login(client);
    EXPECT_EQ(closed.size(), 1u);
    EXPECT_EQ(closed[13], DisconnectCause::DisconnectByServerUserLimit);
}

TEST_F(HallTest, OneNetworkCannotTakeAllPlacesOrRooms) {
    const auto create = [this](ConnectionId client, const std::string& network) {
        Login(client, "1", network);
        SendRequest(client, Request(EnterRoom::Way::Create, "of " + std::to_string(client)));
        return Count(client, MessageId::RoomEntered) > 0;
    };
    ASSERT_TRUE(create(1, "alone"));
    for (const ConnectionId client : {2, 3}) ASSERT_TRUE(create(client, "crowd"));
    Login(4, "1", "crowd"), SendRequest(4, Request(EnterRoom::Way::Join, "of 2"));
    for (ConnectionId client = 5; client <= 12; ++client) Login(client, "1", "crowd");
    ASSERT_TRUE(closed.empty());

    Login(20, "1", "crowd");
    EXPECT_EQ(closed, (std::map{std::pair(20u, DisconnectCause::DisconnectByServerUserLimit)}));
    EXPECT_TRUE(create(21, "newcomer"));
    EXPECT_TRUE(closed.contains(12)) << "the newest client without a room was not the one to go";
    EXPECT_TRUE(closed.contains(3)) << "the room with the fewest players was not the one to go";
    EXPECT_FALSE(create(22, "second newcomer")) << "a network lost its only room";
    EXPECT_EQ(Failure(22), std::int16_t(RoomErrorCode::ServerFull));
    EXPECT_EQ(closed.size(), 3u);
    EXPECT_EQ(hall.RoomCount(), 3);
}

TEST_F(HallTest, EachRefusalHasTheRightCode) {
    Login(1);
    auto create = Request(EnterRoom::Way::Create);
    create.maxPlayers = 3;
    create.expectedUsers = {"a", "b", "c"};
    SendRequest(1, create);
    EXPECT_EQ(Failure(1), 32742) << "wrong code for too few places for the expected users";
    for (const char* name : {"", "a%b", "a;b", "a#b", "a\nb", "\xff"}) {
        SendRequest(1, Request(EnterRoom::Way::Create, name));
        EXPECT_EQ(Failure(1), -2) << name;
    }
    SendRequest(1, Request(EnterRoom::Way::Create, std::string(129, 'x')));
    EXPECT_EQ(Failure(1), -2);
    create.expectedUsers = {"user 3"};
    SendRequest(1, create);
    SendRequest(1, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(1), -3) << "wrong code for a client that is already in a room";

    Login(2);
    SendRequest(2, Request(EnterRoom::Way::Create));
    EXPECT_EQ(Failure(2), 32766) << "wrong code for a name that exists";
    SendRequest(2, Request(EnterRoom::Way::Join, "another"));
    EXPECT_EQ(Failure(2), 32758) << "wrong code for a name that does not exist";
    SendRequest(2, ReenterRoom{"another", 1, 1, 0});
    EXPECT_EQ(Failure(2), 32758);
    EnterRandomRoom random{.expectedProperties = Encode(Table()), .maxPlayers = 4};
    SendRequest(2, random);
    EXPECT_EQ(Failure(2), 32760) << "wrong code for a search that no room matches";
    random.filter = "mode = 'x' OR 1 = 1";
    SendRequest(2, random);
    EXPECT_EQ(Failure(2), -2) << "wrong code for an invalid filter";
    auto closedRoom = Request(EnterRoom::Way::Create, "closed");
    closedRoom.open = false;
    SendRequest(2, closedRoom);

    Login(3);
    SendRequest(3, Request(EnterRoom::Way::Join, "closed"));
    EXPECT_EQ(Failure(3), 32764) << "wrong code for a closed room";
    Login(4), SendRequest(4, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Count(4, MessageId::RoomEntered), 1);
    Login(5), SendRequest(5, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(5), 32765) << "wrong code for a room whose last place is reserved";
    SendRequest(3, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Last<RoomEntered>(3).expectedUsers, Texts{"user 3"})
        << "the new player is missing from the list";
    EXPECT_EQ(Last<ExpectedUsers>(4).users, Texts());

    SendRequest(5, Request(EnterRoom::Way::Create, "third"));
    Login(6), SendRequest(6, Request(EnterRoom::Way::Create, "fourth"));
    EXPECT_EQ(Failure(6), 32762) << "wrong code for a server without free rooms";
    Login(7, "2"), SendRequest(7, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(7), 32758) << "wrong code for a room of a different version";

    // The same user again, first while connected, then while disconnected. The answer is delayed.
    for (const int code : {32746, 32749}) {
        received.clear();
        hall.Open(8, "home", now);
        SendRequest(8, Wire::Login{.gameVersion = "1", .userId = "user 4"});
        SendRequest(8, Request(EnterRoom::Way::Join));
        hall.Tick(now += 900);
        EXPECT_EQ(Count(8, MessageId::RequestFailed), 0);
        hall.Tick(now += 100);
        EXPECT_EQ(Failure(8), code);
        hall.Close(8, now);
        hall.Close(4, now);
    }
}

TEST_F(HallTest, AReturningPlayerReplacesTheOldConnection) {
    Gather();
    const ConnectionId again = 11;
    Login(again);
    const RoomEntered newcomer = Newcomer();
    SendRequest(again, ReenterRoom{"room", newcomer.actorNumber, newcomer.secret, newcomer.lastEvent});
    EXPECT_FALSE(Last<RoomReentered>(again).wasAway);
    EXPECT_TRUE(closed.contains(10));
    EXPECT_EQ(Count(Watcher, MessageId::PlayerAway) + Count(Watcher, MessageId::PlayerBack), 0);
}

TEST_F(HallTest, PlayersWhoAreAwayForTooLongCannotReturn) {
    const auto reenter = [this](ConnectionId client, const RoomEntered& place) {
        if (place.secret != 0) Login(client);
        SendRequest(client, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    };
    Login(1), SendRequest(1, Request(EnterRoom::Way::Create));
    std::map<ConnectionId, RoomEntered> places;
    for (const ConnectionId client : {2, 3, 4, 5}) {
        Login(client), SendRequest(client, Request(EnterRoom::Way::Join));
        places[client] = Last<RoomEntered>(client);
        hall.Close(client, now);
    }
    RoomEntered forged = places[2];
    ++forged.secret;
    reenter(6, forged);
    EXPECT_EQ(Failure(6), 32748) << "a player returned with the wrong secret";
    hall.Tick(now += 24999);
    reenter(2, places[2]);
    EXPECT_EQ(Count(2, MessageId::RoomReentered), 1);
    EXPECT_TRUE(Last<RoomReentered>(2).wasAway);
    hall.Close(2, now);

    SendRoomMessage(1, ClosePlayer{places[3].actorNumber});
    reenter(3, places[3]);
    EXPECT_EQ(Failure(3), 32748) << "a kicked player returned";
    hall.Tick(now += 1);
    reenter(4, places[4]);
    EXPECT_EQ(Failure(4), 32748) << "a player returned after the time limit";

    SendRoomMessage(1, Instantiation{.view = RoomView, .data = Encode(List())});
    for (ConnectionId client = 3; client <= 12; ++client)
        Login(client), SendRequest(client, Request(EnterRoom::Way::Join));
    RefillAllowances();
    for (ConnectionId client = 1; client <= 12; ++client) {
        for (int i = 0; i < 12; ++i) {
            SendRoomMessage(client, Call{RoomView, false, "Call", Encode(List{Engine::Bytes(32'600)})});
        }
    }
    ASSERT_TRUE(closed.empty());
    reenter(2, places[2]);
    EXPECT_EQ(Failure(2), 32748) << "a player returned who had missed too much";
    for (ConnectionId client = 1; client <= 12; ++client) hall.Close(client, now);
    hall.Tick(now += 25000);
    EXPECT_EQ(hall.RoomCount(), 0) << "the room outlived its last place";
}

}  // namespace
