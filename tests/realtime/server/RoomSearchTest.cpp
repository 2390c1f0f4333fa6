#include "HallFixture.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

class RoomSearchTest : public HallFixture {
  protected:
    /// Whether the server reports a better room to the player.
    bool HasBetterRoom(ConnectionId client,
                       const std::string& wanted = LobbyFilter{.mode = "Defuse", .maxState = 199}.ToText()) {
        hall.Receive(client, Encode(KeepAlive{0, wanted}), Channel::Unreliable, now);
        return Last<Status>(client).hasBetterRoom;
    }
};

TEST_F(RoomSearchTest, RandomJoinsTakeTheOldestMatchingRoom) {
    const auto create = [this](ConnectionId client, const std::string& name, const Table& properties) {
        auto request = Request(EnterRoom::Way::Create, name);
        request.maxPlayers = 3;
        request.properties = Encode(properties);
        request.lobbyKeys = {"mode", "level", "state", "sandbox"};
        Login(client), SendRequest(client, request);
    };
    const auto state = [](int value) { return std::uint8_t(value); };
    create(1, "old", {{"mode", "Defuse"}, {"level", "it's"}, {"state", state(20)}, {"sandbox", 2}});
    create(2, "new", {{"mode", "Defuse"}, {"level", "city"}, {"state", state(0)}, {"sandbox", 1}});
    const struct {
        LobbyFilter filter;
        std::string room;
    } rows[] = {
        {{.mode = "Defuse", .maxState = 19}, "new"},
        {{.mode = "Defuse", .maxState = 199}, "old"},
        {{.mode = "Deathmatch", .maxState = 199}, ""},
        {{.mode = "Defuse", .maxState = 199, .levels = {"x", "city"}}, "new"},
        {{.mode = "Defuse", .maxState = 199, .levels = {"it's"}}, "old"},
        {{.mode = "Defuse", .maxState = 199, .sandbox = 1}, "new"},
        {{.mode = "Defuse", .maxState = 19, .sandbox = 2}, ""},
    };
    Login(3);
    for (const auto& row : rows) {
        const std::string text = row.filter.ToText();
        SCOPED_TRACE(text);
        EXPECT_EQ(LobbyFilter::Parse(text), row.filter);
        EXPECT_FALSE(LobbyFilter::Parse(text + " "));
        received.clear();
        SendRequest(3,
                    EnterRandomRoom{.expectedProperties = Encode(Table()), .maxPlayers = 3, .filter = text});
        EXPECT_EQ(Count(3, MessageId::RoomEntered), row.room.empty() ? 0 : 1);
        if (!row.room.empty()) {
            EXPECT_EQ(Last<RoomEntered>(3).name, row.room);
        }
        SendRequest(3, LeaveRoom());
    }

    // Players other than the master only hide the room from themselves.
    EnterRandomRoom any{.expectedProperties = Encode(Table{{"mode", "Defuse"}}), .maxPlayers = 0};
    SendRequest(3, any);
    EXPECT_EQ(Last<RoomEntered>(3).name, "old");
    SendRoomMessage(3, Visibility{false});
    SendRequest(3, LeaveRoom());
    SendRequest(3, any);
    EXPECT_EQ(Last<RoomEntered>(3).name, "new");
    Login(4), SendRequest(4, any);
    EXPECT_EQ(Last<RoomEntered>(4).name, "old");
}

TEST_F(RoomSearchTest, SimultaneousSearchesEndInOneRoomWhileItHasPlaces) {
    for (ConnectionId client = 1; client <= 5; ++client) {
        auto creation = Request(EnterRoom::Way::Create, "of " + std::to_string(client));
        creation.maxPlayers = 4;
        Writer fallback;
        fallback(creation);
        Login(client);
        SendRequest(client,
                    EnterRandomRoom{.expectedProperties = Encode(Table()), .fallback = fallback.Take()});
        const auto answer = Last<RoomEntered>(client);
        EXPECT_EQ(answer.name, client <= 4 ? "of 1" : "of 5");
        EXPECT_EQ(answer.created, client == 1 || client == 5);
    }
}

TEST_F(RoomSearchTest, SearchesSkipRoomsWhoseMasterNeverStartsTheMatch) {
    const auto finds = [this](ConnectionId client) {
        Login(client), SendRequest(client, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Count(client, MessageId::RoomEntered) > 0;
    };
    Login(1), SendRequest(1, Request(EnterRoom::Way::Create));
    hall.Tick(now += 9900);
    EXPECT_TRUE(finds(2)) << "the room was skipped while its master may be loading";
    SendRequest(2, LeaveRoom());
    hall.Tick(now += 100);
    EXPECT_FALSE(finds(3));
    SendRoomMessage(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    EXPECT_TRUE(finds(4)) << "the room was still skipped after its match had begun";
}

TEST_F(RoomSearchTest, AMatchWithObjectsHasNotBegunWhileItsStateIsZero) {
    EnterRoom creation = Request(EnterRoom::Way::Create);
    creation.properties = Encode(Table{{"state", std::uint8_t(0)}});
    creation.lobbyKeys = {"state"};
    Login(1), SendRequest(1, creation);
    SendRoomMessage(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    hall.Tick(now += 10'000);
    const EnterRandomRoom search{.expectedProperties = Encode(Table())};
    Login(2), SendRequest(2, search);
    EXPECT_EQ(Count(2, MessageId::RoomEntered), 0);
    SendRoomMessage(1, Properties{0, Encode(Table{{"state", std::uint8_t(10)}})});
    SendRequest(2, search);
    EXPECT_EQ(Count(2, MessageId::RoomEntered), 1);
}

// One machine can send any number of visitors. Without a limit, the room would remember them all.
TEST_F(RoomSearchTest, ARoomIsOnlyHiddenFromTheLatestVisitors) {
    Gather();
    const auto finds = [this](ConnectionId visitor) {
        received.clear();
        SendRequest(visitor, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Count(visitor, MessageId::RoomEntered) > 0;
    };
    const auto visit = [&](ConnectionId visitor) {
        now += 10;
        Login(visitor, "1", "network " + std::to_string(visitor));
        EXPECT_TRUE(finds(visitor));
        SendRoomMessage(visitor, Visibility{false});
        SendRequest(visitor, LeaveRoom());
    };
    visit(10);
    EXPECT_FALSE(finds(10));
    for (ConnectionId visitor = 100; visitor < 1100; ++visitor) {
        visit(visitor);
        hall.Close(visitor, now);
    }
    EXPECT_TRUE(finds(10));
}

TEST_F(RoomSearchTest, OfTwoPlayersWhoWaitAloneOnlyTheLaterOneHasABetterRoom) {
    Login(1), OpenMatch(1, "1");
    Login(2), OpenMatch(2, "2");
    Login(3), OpenMatch(3, "3", "Deathmatch");
    EXPECT_FALSE(HasBetterRoom(1));
    EXPECT_TRUE(HasBetterRoom(2));
    EXPECT_FALSE(HasBetterRoom(2, ""));
    EXPECT_FALSE(HasBetterRoom(2, "mode = 'Defuse' OR 1 = 1"));
    EXPECT_FALSE(HasBetterRoom(3, LobbyFilter{.mode = "Deathmatch", .maxState = 199}.ToText()));
    // A match that has found players is worth joining, however new it is.
    Login(4), SendRequest(4, Request(EnterRoom::Way::Join, "2"));
    EXPECT_FALSE(HasBetterRoom(1)) << "a player who may never load the match counted as company";
    SendRoomMessage(4, Groups());
    EXPECT_TRUE(HasBetterRoom(1));
}

// If idle connections counted as company, one in each room could keep all waiting players apart.
TEST_F(RoomSearchTest, PlayersWhoDoNotLoadTheMatchAreNoCompany) {
    Login(1), OpenMatch(1, "old");
    Login(2), OpenMatch(2, "new");
    Login(3), SendRequest(3, Request(EnterRoom::Way::Join, "new"));
    SendRoomMessage(3, Groups());
    Login(4), SendRequest(4, Request(EnterRoom::Way::Join, "old"));
    EXPECT_TRUE(HasBetterRoom(1));
    SendRequest(1, LeaveRoom());
    EXPECT_FALSE(HasBetterRoom(2)) << "a room in which nobody has loaded the match was considered better";
}

// Players may be alone because their opponents have left in the middle of the match.
TEST_F(RoomSearchTest, PlayersWhoWaitAloneAreLedToThoseWhoPlayAlone) {
    Login(1), OpenMatch(1, "old");
    Login(2), OpenMatch(2, "new");
    EXPECT_FALSE(HasBetterRoom(1));
    SendRoomMessage(2, Properties{0, Encode(Table{{"state", std::uint8_t(30)}})});
    EXPECT_TRUE(HasBetterRoom(1));
}

// A modified client could trap a waiting player: as a master who hides the room, or with connections that
// never play.
TEST_F(RoomSearchTest, PlayersWhomNobodyCanReachGoToOthersThemselves) {
    Login(1), OpenMatch(1, "old", "Defuse", 3);
    Login(2), OpenMatch(2, "new", "Defuse", 3);
    for (const bool isVisible : {true, false, true}) {
        SendRoomMessage(1, Visibility{isVisible});
        EXPECT_EQ(HasBetterRoom(1), !isVisible);
    }
    for (const ConnectionId idle : {3, 4}) {
        Login(idle), SendRequest(idle, Request(EnterRoom::Way::Join, "old"));
        SendRoomMessage(idle, Groups());
        EXPECT_TRUE(HasBetterRoom(1));
    }
    EXPECT_FALSE(HasBetterRoom(2)) << "a full room was considered better";
}

TEST_F(RoomSearchTest, PlayersWhoLeaveForABetterRoomAreNotLedBack) {
    Login(1), OpenMatch(1, "old");
    Login(2), SendRequest(2, Request(EnterRoom::Way::Join, "old"));
    Login(3), OpenMatch(3, "new");
    Login(4), SendRequest(4, Request(EnterRoom::Way::Join, "new"));
    SendRoomMessage(4, Groups());
    const auto searchAgain = [this] {
        SendRequest(1, LeaveRoom());
        SendRequest(1, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Last<RoomEntered>(1).name;
    };
    EXPECT_EQ(searchAgain(), "old") << "a player who may have left by mistake was not led back";
    SendRoomMessage(1, Groups());
    ASSERT_TRUE(HasBetterRoom(1));
    EXPECT_EQ(searchAgain(), "new");
    EXPECT_EQ(searchAgain(), "new") << "a player who left the best room was not led back";
    SendRoomMessage(2, Properties{0, Encode(Table{{"state", std::uint8_t(30)}})});
    EXPECT_EQ(searchAgain(), "old") << "the room stayed hidden after its match had progressed";
}

TEST_F(RoomSearchTest, PlayersWhoWaitAloneAreLedToThoseWhoLeftThem) {
    Login(1), OpenMatch(1, "old");
    Login(2), SendRequest(2, Request(EnterRoom::Way::Join, "old"));
    SendRoomMessage(2, Visibility{false});
    SendRequest(2, LeaveRoom());
    OpenMatch(2, "new");
    EXPECT_TRUE(HasBetterRoom(1));
    EXPECT_FALSE(HasBetterRoom(2));
}

}  // namespace
