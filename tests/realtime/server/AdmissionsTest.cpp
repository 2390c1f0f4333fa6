#include "HallFixture.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

using AdmissionsTest = HallFixture;

// Players who create rooms and disconnect must not fill the server for weeks.
TEST_F(AdmissionsTest, NoPlaceIsKeptForLong) {
    auto request = Request(EnterRoom::Way::Create);
    request.playerTimeToLive = std::numeric_limits<std::int32_t>::max();
    Login(1), SendRequest(1, request);
    hall.Close(1, now);
    hall.Tick(now += 60'000);
    EXPECT_EQ(hall.RoomCount(), 1);
    hall.Tick(now += 240'000);
    EXPECT_EQ(hall.RoomCount(), 0);
}

// Otherwise, one machine could fill all matches with places that nobody uses. But players from one network
// who all lose their connection at the same time must be able to return.
TEST_F(AdmissionsTest, ASeriesOfShortVisitsTakesNoPlacesFromOthers) {
    const struct {
        const char* what;
        bool areTogether;
        Milliseconds stay;
        int placesForOthers;
    } cases[] = {
        {"one machine that comes again and again", false, 0, 2},
        {"a school that loses its Wi-Fi", true, 0, 0},
        {"players who have stayed for a long time", false, 20'000, 0},
    };
    for (const auto& [what, areTogether, stay, placesForOthers] : cases) {
        SCOPED_TRACE(what);
        for (ConnectionId old = 1; old <= 10; ++old) hall.Close(old, now);
        hall.Tick(now += 100'000);
        received.clear();
        auto creation = Request(EnterRoom::Way::Create);
        creation.maxPlayers = 4;
        creation.playerTimeToLive = 100'000;
        Login(1), SendRequest(1, creation);
        for (const ConnectionId client : {2, 3, 4}) {
            Login(client, "1", "school"), SendRequest(client, Request(EnterRoom::Way::Join));
            hall.Tick(now += stay);
            if (!areTogether) hall.Close(client, now);
        }
        for (const ConnectionId client : {2, 3, 4}) hall.Close(client, now);
        SendRoomMessage(1, NickName{"Ann"});  // a sign that the player is active
        int entered = 0;
        for (const ConnectionId client : {5, 6, 7}) {
            Login(client), SendRequest(client, Request(EnterRoom::Way::Join));
            entered += Count(client, MessageId::RoomEntered);
        }
        EXPECT_EQ(entered, placesForOthers);
        const auto place = Last<RoomEntered>(4);
        Login(8), SendRequest(8, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
        EXPECT_EQ(Count(8, MessageId::RoomReentered), 1);
    }
}

TEST_F(AdmissionsTest, AShortReturnDoesNotCountAsStaying) {
    auto creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 3;
    Login(1), SendRequest(1, creation);
    Login(2, "1", "school"), SendRequest(2, Request(EnterRoom::Way::Join));
    hall.Close(2, now);
    const auto place = Last<RoomEntered>(2);
    hall.Tick(now += 21'000);
    Login(3, "1", "school"),
        SendRequest(3, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    ASSERT_EQ(Count(3, MessageId::RoomReentered), 1);
    hall.Close(3, now);
    Login(4, "1", "school"), SendRequest(4, Request(EnterRoom::Way::Join));
    Login(5), SendRequest(5, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Count(5, MessageId::RoomEntered), 1)
        << "the first place of a player who took another one was kept";
}

// With one connection for each place, intruders could lock out friends who join by name, and everybody else.
TEST_F(AdmissionsTest, SilentPlayersTakeNoPlacesFromOthers) {
    auto creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 4;
    Login(1), SendRequest(1, creation);
    SendRoomMessage(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    for (const ConnectionId client : {2, 3, 4}) {
        Login(client, "1", "crowd"), SendRequest(client, Request(EnterRoom::Way::Join));
    }
    const auto place = Last<RoomEntered>(4);
    hall.Tick(now += 50'000);
    SendRoomMessage(1, NickName{"Ann"});
    hall.Close(4, now);
    hall.Tick(now += 9'900);
    Login(5, "1", "crowd"),
        SendRequest(5, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    ASSERT_EQ(Count(5, MessageId::RoomReentered), 1);
    Login(6), SendRequest(6, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(6), 32765) << "a player who may be loading the match was removed";

    hall.Tick(now += 100);
    SendRequest(6, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Last<RoomEntered>(6).players.size(), 4u);
    EXPECT_EQ(closed, (std::map{std::pair(2u, DisconnectCause::DisconnectByServerLogic)}));
    Login(7), SendRequest(7, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Count(7, MessageId::RoomEntered), 1);
    EXPECT_TRUE(closed.contains(3));
    Login(8), SendRequest(8, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(8), 32765) << "an active or a newly returned player was removed";
    EXPECT_EQ(closed.size(), 2u);
}

TEST_F(AdmissionsTest, ExpectingAFriendDoesNotFreeTheFriendsPlace) {
    auto creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 4;
    Login(1), SendRequest(1, creation);
    for (const ConnectionId client : {2, 3, 4}) {
        Login(client, "1", "school"), SendRequest(client, Request(EnterRoom::Way::Join));
        hall.Close(client, now);
    }
    const auto place = Last<RoomEntered>(3);
    auto request = Request(EnterRoom::Way::Join);
    request.expectedUsers = {"user 3"};
    Login(5), SendRequest(5, request);
    EXPECT_EQ(Count(5, MessageId::RoomEntered), 1) << "no other place was freed";
    Login(6), SendRequest(6, request);
    EXPECT_EQ(Count(6, MessageId::RoomEntered), 0) << "the friend's own place was freed";
    Login(7), SendRequest(7, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    EXPECT_EQ(Count(7, MessageId::RoomReentered), 1);
}

// A player who is alone in a party expects only themselves.
TEST_F(AdmissionsTest, PlayersWhoExpectThemselvesAreRemovedFromTheListWhenTheyJoin) {
    auto request = Request(EnterRoom::Way::Create);
    request.expectedUsers = {"user 1"};
    Login(1), SendRequest(1, request);
    EXPECT_EQ(Last<RoomEntered>(1).expectedUsers, request.expectedUsers);
    EXPECT_EQ(Last<ExpectedUsers>(1).users, Texts());
}

// Everybody in the room receives the list of expected players.
TEST_F(AdmissionsTest, TheListOfExpectedUsersCannotBeLong) {
    Gather();
    auto request = Request(EnterRoom::Way::Join);
    request.expectedUsers = {std::string(10'000, 'x')};
    Login(10), SendRequest(10, request);
    EXPECT_EQ(Failure(10), -2);
    SendRequest(
        10, EnterRandomRoom{.expectedProperties = Encode(Table()), .expectedUsers = request.expectedUsers});
    EXPECT_EQ(Failure(10), -2);
    request.expectedUsers = Texts(200, std::string(100, 'x'));
    SendRequest(10, request);
    EXPECT_EQ(Count(10, MessageId::RequestFailed), 3) << "too many users with long ids were accepted";
    EXPECT_TRUE(received[Watcher].empty());
}

// Otherwise a match would look full to everybody else.
TEST_F(AdmissionsTest, PlacesForExpectedFriendsAreFreedWhenAPlayerLeavesEarly) {
    Gather();
    auto request = Request(EnterRoom::Way::Join);
    request.expectedUsers = {"later", "nobody"};
    Login(10), SendRequest(10, request);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, (Texts{"later", "nobody"}));
    SendRequest(10, LeaveRoom());
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, Texts{"later"});

    SendRequest(10, request);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, (Texts{"later", "nobody"}));
    hall.Close(10, now);
    hall.Tick(now += 25'000);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, Texts{"later"})
        << "the friends of a player who did not return are still expected";
    Login(10);

    // After a visit of 20 s, a player's friends stay expected. Many such visits must not fill the room with
    // names.
    for (int visit = 0; visit < 20; ++visit) {
        request.expectedUsers = {"nobody " + std::to_string(visit)};
        SendRequest(10, request);
        hall.Tick(now += 20'000);
        SendRequest(10, LeaveRoom());
    }
    EXPECT_LE(Last<ExpectedUsers>(Watcher).users.size(), 4u);
    hall.Tick(now += 60'000);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, Texts{"later"})
        << "players whom a former visitor expected are still expected";
}

// Otherwise, a player who waits in the room would stay alone.
TEST_F(AdmissionsTest, NamesAloneCannotFillARoom) {
    EnterRoom creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 10;
    Login(1), SendRequest(1, creation);
    EnterRandomRoom search{.expectedProperties = Encode(Table())};
    for (int i = 0; i < 8; ++i) search.expectedUsers.push_back("nobody " + std::to_string(i));
    Login(2, "1", "crowd"), SendRequest(2, search);
    ASSERT_EQ(Count(2, MessageId::RoomEntered), 1);
    EXPECT_EQ(Last<ExpectedUsers>(1).users.size(), 5u)
        << "a visitor reserved more or less than half of the places";
    search.expectedUsers.clear();
    for (const ConnectionId client : {3, 4, 5}) {
        Login(client), SendRequest(client, search);
        EXPECT_EQ(Count(client, MessageId::RoomEntered), 1);
    }
}

// New players may send a lot at once. Without this limit, a client that is kicked and returns immediately
// would never have to pause.
TEST_F(AdmissionsTest, ARoomAdmitsTenPlayersOfANetworkAtOnceAndThenOnePerSecond) {
    const auto present = [this] {
        int count = 0;
        for (ConnectionId client = 1; client <= 12; ++client) count += Count(client, MessageId::RoomEntered);
        return count;
    };
    for (ConnectionId client = 1; client <= 11; ++client) {
        Login(client);
        if (client % 2 == 1) {
            SendRequest(client, Request(EnterRoom::Way::JoinOrCreate));
        } else {
            SendRequest(client, EnterRandomRoom{.expectedProperties = Encode(Table())});
        }
    }
    EXPECT_EQ(present(), 11) << "not the creator and ten more players";
    Login(12);
    SendRequest(12, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Failure(12), std::int16_t(RoomErrorCode::NoRandomMatchFound))
        << "a player who accepts any room had to wait";
    SendRequest(12, Request(EnterRoom::Way::Join));
    SendRequest(12, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(12), -3) << "a waiting player could make another request";
    hall.Tick(now += 900);
    EXPECT_EQ(present(), 11);
    hall.Tick(now += 100);
    EXPECT_EQ(present(), 12);
    EXPECT_EQ(Last<RoomEntered>(12).players.size(), 12u);
}

// Otherwise, a client that keeps joining and leaving could keep everybody else out of a room.
TEST_F(AdmissionsTest, ConstantVisitorsOnlyDelayTheirOwnNetwork) {
    Gather();
    for (int visit = 0; visit < 50; ++visit) {
        Login(9, "1", "restless"), SendRequest(9, Request(EnterRoom::Way::Join));
        SendRequest(9, LeaveRoom());
        hall.Close(9, now);
    }
    for (const ConnectionId client : {10, 11}) {
        Login(client, "1", client == 10 ? "another" : "restless");
        SendRequest(client, Request(EnterRoom::Way::Join));
        EXPECT_EQ(Count(client, MessageId::RoomEntered), client == 10 ? 1 : 0);
    }
}

}  // namespace
