#include "realtime/server/Hall.h"

#include <gtest/gtest.h>

#include "realtime/Limits.h"
#include "realtime/codec/Likeness.h"

using namespace Realtime;
using namespace Realtime::Wire;

namespace {

/// Clients that say whatever they like: what the client layer would refuse, the server must refuse as well.
class HallTest : public testing::Test, Outlet {
  protected:
    /// Master, two players, an absent one who may return, and one who only watches.
    enum Actor { Master = 1, Owner, Other, Absent, Watcher };
    static constexpr std::int32_t RoomView = 5, OwnerView = 2001, AbsentView = 4001;

    Hall hall{{.clients = 12, .rooms = 3}, *this};
    Milliseconds now = 1000;
    std::map<ConnectionId, std::vector<Engine::Bytes>> received;
    std::map<ConnectionId, DisconnectCause> closed;
    std::map<ConnectionId, std::uint32_t> numbers;
    bool packsStreams = false;  // who comes now

    void Send(std::span<const ConnectionId> receivers, Engine::ByteView message, Channel) override {
        for (const ConnectionId receiver : receivers)
            received[receiver].emplace_back(message.begin(), message.end());
    }
    void Close(ConnectionId connection, DisconnectCause cause) override { closed[connection] = cause; }

    template <class Message>
    void Ask(ConnectionId client, const Message& message) {
        hall.Receive(client, Encode(message), Channel::Ordered, now);
    }
    template <class Message>
    void Say(ConnectionId client, const Message& message, std::uint32_t expiresAt = 0) {
        const MessageHeader header{++numbers[client], expiresAt};
        hall.Receive(client, Encode(header, message), Channel::Ordered, now);
    }
    /// Until everybody may say as much at once as he ever may.
    void SaveUp() { hall.Tick(now += 24'000); }
    void Stream(ConnectionId client, std::int32_t view, const List& values = {1}, std::uint8_t group = 0) {
        Writer writer;
        writer(MessageId::Stream, StreamHeader{.view = view, .sequence = 1, .group = group});
        writer.WriteList(values);
        hall.Receive(client, writer.Take(), Channel::Loose, now);
    }
    void Login(ConnectionId client, const std::string& version = "1", const std::string& network = "home") {
        hall.Open(client, network, now, packsStreams);
        Ask(client, Wire::Login{.gameVersion = version, .userId = "user " + std::to_string(client)});
    }
    static EnterRoom Request(EnterRoom::Way way, const std::string& name = "room") {
        EnterRoom request;
        request.way = way;
        request.name = name;
        request.playerTimeToLive = 25000;
        request.properties = Encode(Table{{"round", 1}});
        return request;
    }

    /// He waits for others there, and has loaded the match.
    void OpenMatch(ConnectionId client, const std::string& name, const std::string& mode = "Defuse",
                   std::uint8_t places = 0) {
        auto request = Request(EnterRoom::Way::Create, name);
        request.maxPlayers = places;
        request.properties = Encode(Table{{"mode", mode}, {"state", std::uint8_t(10)}});
        request.lobbyKeys = {"mode", "state"};
        Ask(client, request);
        Say(client, Groups());
    }
    /// What he is told who would rather be where others play.
    bool HasBetterRoom(ConnectionId client,
                       const std::string& wanted = LobbyFilter{.mode = "Defuse", .maxState = 199}.ToText()) {
        hall.Receive(client, Encode(KeepAlive{0, wanted}), Channel::Loose, now);
        return Last<Status>(client).hasBetterRoom;
    }

    /// How many messages of a kind a client has got.
    int Count(ConnectionId client, MessageId id) {
        return int(std::ranges::count_if(
            received[client], [&](const Engine::Bytes& message) { return MessageId(message[0]) == id; }));
    }
    /// The last message of a kind.
    template <class Message>
    Message Last(ConnectionId client) {
        const auto& messages = received[client];
        for (size_t i = messages.size(); i-- > 0;) {
            if (MessageId(messages[i][0]) != Message::Id) continue;
            Reader reader(Engine::ByteView(messages[i]).subspan(1));
            EventHeader header;
            if (Message::Id >= MessageId::Properties) reader(header);
            return ReadMessage<Message>(reader);
        }
        throw Engine::InvalidOperationError("there was no such message");
    }
    std::int16_t Failure(ConnectionId client) { return Last<RequestFailed>(client).code; }

    void Gather() {
        for (const ConnectionId client : {Master, Owner, Other, Absent, Watcher}) {
            Login(client);
            auto request = Request(client == Master ? EnterRoom::Way::Create : EnterRoom::Way::Join);
            if (client == Master) request.expectedUsers = {"later"};
            Ask(client, request);
            ASSERT_EQ(Count(client, MessageId::RoomEntered), 1);
        }
        const Engine::Bytes nothing = Encode(List());
        Say(Master, Instantiation{.view = RoomView, .name = "Manager", .data = nothing});
        Say(Owner, Instantiation{.view = OwnerView, .name = "Body", .data = nothing});
        Say(Absent, Instantiation{.view = AbsentView, .name = "Body", .data = nothing});
        for (const std::int32_t view : {RoomView, OwnerView, AbsentView}) {
            Say(Other, Call{view, true, "Call", nothing});
        }
        hall.Close(Absent, now);
        received.clear();
    }
    /// The same in a hall that all have left.
    void GatherAnew() {
        for (ConnectionId old = 1; old <= 10; ++old) hall.Close(old, now);
        hall.Tick(now += 30000);
        ASSERT_EQ(hall.RoomCount(), 0);
        received.clear(), numbers.clear(), closed.clear();
        Gather();
    }
    /// What somebody who comes now gets of the past.
    RoomEntered Newcomer() {
        Login(10);
        Ask(10, Request(EnterRoom::Way::Join));
        return Last<RoomEntered>(10);
    }
};

TEST_F(HallTest, EachActIsForThoseWhoMayDoIt) {
    const Engine::Bytes nothing = Encode(List());
    const Engine::Bytes changes = Encode(Table{{"mvpCount", 2}});
    const auto say = [this](auto message) {
        return [=, this](ConnectionId client) { Say(client, message); };
    };
    const auto isSeen = [this](MessageId id) { return [=, this] { return Count(Watcher, id) > 0; }; };
    const auto hasNoCalls = [this](std::int32_t view) {
        return [=, this] {
            for (const Engine::Bytes& event : Newcomer().cache) {
                Reader reader(event);
                MessageId id;
                EventHeader header;
                reader(id, header);
                if (id == MessageId::Call && ReadMessage<Call>(reader).view == view) return false;
            }
            return true;
        };
    };
    const auto isHidden = [this] {
        Login(10);
        Ask(10, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Count(10, MessageId::RequestFailed) > 0;
    };
    const struct {
        const char* act;
        std::function<void(ConnectionId)> carryOut;
        std::function<bool()> hasHappened;
        std::set<ConnectionId> allowed;
    } rows[] = {
        {"room properties", say(Properties{0, changes}), isSeen(MessageId::Properties), {Master}},
        {"own properties", say(Properties{Owner, changes}), isSeen(MessageId::Properties), {Master, Owner}},
        {"an absent player's properties",
         say(Properties{Absent, changes}),
         isSeen(MessageId::Properties),
         {Master}},
        {"the expected users", say(ExpectedUsers()), isSeen(MessageId::ExpectedUsers), {Master}},
        {"closing a connection", say(ClosePlayer{Other}), isSeen(MessageId::PlayerLeft), {Master}},
        {"closing an absent one", say(ClosePlayer{Absent}), isSeen(MessageId::PlayerLeft), {Master}},
        {"hiding the room from all", say(Visibility{false}), isHidden, {Master}},
        {"a room object",
         say(Instantiation{.view = 6, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {Master}},
        {"an own object",
         say(Instantiation{.view = 2002, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {Owner}},
        {"a taken view id",
         say(Instantiation{.view = OwnerView, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {}},
        {"no view id",
         say(Instantiation{.view = 2000, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {}},
        {"destroying a room object", say(Destruction{RoomView}), isSeen(MessageId::Destruction), {Master}},
        {"destroying an own object", say(Destruction{OwnerView}), isSeen(MessageId::Destruction), {Owner}},
        {"destroying an absent player's",
         say(Destruction{AbsentView}),
         isSeen(MessageId::Destruction),
         {Master}},
        {"calls of a room object", say(CallsRemoval{RoomView}), hasNoCalls(RoomView), {Master}},
        {"calls of an own object", say(CallsRemoval{OwnerView}), hasNoCalls(OwnerView), {}},
        {"calls of an absent player's", say(CallsRemoval{AbsentView}), hasNoCalls(AbsentView), {Master}},
        {"calling",
         say(Call{OwnerView, false, "Hit", nothing}),
         isSeen(MessageId::Call),
         {Master, Owner, Other}},
        {"calling a missing view", say(Call{7, false, "Hit", nothing}), isSeen(MessageId::Call), {}},
        {"streaming",
         [this](ConnectionId client) { Stream(client, OwnerView); },
         isSeen(MessageId::Stream),
         {Owner}},
        {"streaming a room object",
         [this](ConnectionId client) { Stream(client, RoomView); },
         isSeen(MessageId::Stream),
         {}},
        {"an own name", say(NickName{"Ann"}), isSeen(MessageId::NickName), {Master, Owner, Other}},
    };
    for (const auto& row : rows) {
        for (const ConnectionId client : {Master, Owner, Other}) {
            SCOPED_TRACE(std::string(row.act) + " by " + std::to_string(client));
            GatherAnew();
            row.carryOut(client);
            EXPECT_EQ(row.hasHappened(), row.allowed.contains(client));
            EXPECT_FALSE(closed.contains(client));
        }
    }
}

TEST_F(HallTest, TheMasterOnlyCountsForOthersHowOftenTheyWereTheBest) {
    Gather();
    Say(Owner, Properties{Owner, Encode(Table{{"team", std::uint8_t(1)}, {"mvpCount", 1}})});
    received.clear();
    for (const Table& change : {Table{{"team", std::uint8_t(2)}}, Table{{"mvpCount", "many"}},
                                Table{{"money", 0}}, Table{{"mvpCount", 2}, {"uid", "mine"}}}) {
        Say(Master, Properties{Owner, Encode(change)});
    }
    EXPECT_TRUE(received[Watcher].empty());
    EXPECT_EQ(ToText(DecodeTable(Last<Properties>(Master).changes, nullptr)), "{mvpCount: 1, uid: null}");
    Say(Master, Properties{Owner, Encode(Table{{"mvpCount", 2}})});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1);
}

// Else a changed master could have all others load one level after the other.
TEST_F(HallTest, ARoomStaysWhatItWasMadeFor) {
    EnterRoom request = Request(EnterRoom::Way::Create);
    request.properties = Encode(Table{{"level", "Quarry"}, {"state", std::uint8_t(0)}});
    Login(Master), Ask(Master, request);
    Login(Watcher), Ask(Watcher, Request(EnterRoom::Way::Join));
    received.clear();
    Say(Master, Properties{0, Encode(Table{{"state", std::uint8_t(10)}, {"level", "Harbor"}})});
    EXPECT_TRUE(received[Watcher].empty());
    EXPECT_EQ(DecodeTable(Last<Properties>(Master).changes, nullptr)->Get("level", std::string()), "Quarry");
    Say(Master, Properties{0, Encode(Table{{"state", std::uint8_t(10)}})});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1);
}

TEST_F(HallTest, NoMasterTakesFromAMatchWhatItsPlayersShare) {
    Login(1), OpenMatch(1, "match");
    Login(2), Ask(2, Request(EnterRoom::Way::Join, "match"));
    Say(1, Instantiation{.view = 1, .name = "BombManager", .data = Encode(List())});
    Say(1, Destruction{1});
    EXPECT_EQ(Count(2, MessageId::Destruction), 0);
    EXPECT_EQ(Last<Instantiation>(1).name, "BombManager");
}

// Whoever is refused has already changed his own copy: he gets the truth back, and nobody else notices.
TEST_F(HallTest, RefusedChangesAreSetRight) {
    Gather();
    Say(Other, Properties{0, Encode(Table{{"round", 9}, {"new", true}})});
    EXPECT_EQ(ToText(DecodeTable(Last<Properties>(Other).changes, nullptr)), "{round: 1, new: null}");

    Say(Other, Instantiation{.view = 6, .data = Encode(List())});
    EXPECT_EQ(Last<Destruction>(Other).view, 6);

    Say(Other, Destruction{RoomView});
    EXPECT_EQ(Last<Instantiation>(Other).name, "Manager");
    EXPECT_EQ(Last<Call>(Other).view, RoomView);
    EXPECT_TRUE(received[Watcher].empty());

    const Engine::Bytes tooMuch = Encode(Table{{"avatar", Engine::Bytes(MaxPlayerTableSize)}});
    Say(Owner, Properties{Owner, tooMuch});
    EXPECT_EQ(ToText(DecodeTable(Last<Properties>(Owner).changes, nullptr)), "{avatar: null}");
    EXPECT_TRUE(received[Watcher].empty());
    Say(Master, Properties{0, tooMuch});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1) << "the room may hold more";
    for (const char* key : {"one", "two", "three"}) {
        SaveUp();
        Say(Master, Properties{0, Encode(Table{{key, Engine::Bytes(230 << 10)}})});
    }
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 3);
    EXPECT_LT(Last<Properties>(Master).changes.size(), 20u) << "there is no three";
}

// A changed one could else hide the room from all who search, or fill its table, and go.
TEST_F(HallTest, AMasterLeavesARoomInWhichOthersCanGoOn) {
    Gather();
    Say(Master, Visibility{false});
    for (const char* key : {"one", "two", "three", "four"}) {
        SaveUp();
        Say(Master, Properties{0, Encode(Table{{key, Engine::Bytes(250 << 10)}})});
    }
    SaveUp();
    hall.Close(Master, now);
    received.clear();
    Say(Owner, Properties{0, Encode(Table{{"results", Engine::Bytes(200 << 10)}})});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1);
    Login(10), Ask(10, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Count(10, MessageId::RoomEntered), 1);
}

// A change may name one key as often as it likes; the answer holds its value once.
TEST_F(HallTest, ARefusalIsNoLongerThanTheTruth) {
    Gather();
    Say(Master, Properties{0, Encode(Table{{"much", Engine::Bytes(10000)}})});
    Writer writer;
    writer.WriteLength(1000);
    for (int i = 0; i < 1000; ++i) {
        writer.WriteKey("much");
        writer.WriteValue(nullptr);
    }
    Say(Other, Properties{0, writer.Take()});
    EXPECT_LT(received[Other].back().size(), 11000u);
    EXPECT_EQ(DecodeTable(Last<Properties>(Other).changes, nullptr)->Get("much", Engine::Bytes()).size(),
              10000u);
}

TEST_F(HallTest, EachRefusalHasItsCode) {
    Login(1);
    auto create = Request(EnterRoom::Way::Create);
    create.maxPlayers = 3;
    create.expectedUsers = {"a", "b", "c"};
    Ask(1, create);
    EXPECT_EQ(Failure(1), 32742) << "more expected users than places";
    for (const char* name : {"", "a%b", "a;b", "a#b", "a\nb", "\xff"}) {
        Ask(1, Request(EnterRoom::Way::Create, name));
        EXPECT_EQ(Failure(1), -2) << name;
    }
    Ask(1, Request(EnterRoom::Way::Create, std::string(129, 'x')));
    EXPECT_EQ(Failure(1), -2);
    create.expectedUsers = {"user 3"};
    Ask(1, create);
    Ask(1, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(1), -3) << "already in a room";

    Login(2);
    Ask(2, Request(EnterRoom::Way::Create));
    EXPECT_EQ(Failure(2), 32766) << "the name exists";
    Ask(2, Request(EnterRoom::Way::Join, "another"));
    EXPECT_EQ(Failure(2), 32758) << "no such room";
    Ask(2, ReenterRoom{"another", 1, 1, 0});
    EXPECT_EQ(Failure(2), 32758);
    EnterRandomRoom random{.expectedProperties = Encode(Table()), .maxPlayers = 4};
    Ask(2, random);
    EXPECT_EQ(Failure(2), 32760) << "nothing matches";
    random.filter = "mode = 'x' OR 1 = 1";
    Ask(2, random);
    EXPECT_EQ(Failure(2), -2) << "no filter";
    auto closedRoom = Request(EnterRoom::Way::Create, "closed");
    closedRoom.open = false;
    Ask(2, closedRoom);

    Login(3);
    Ask(3, Request(EnterRoom::Way::Join, "closed"));
    EXPECT_EQ(Failure(3), 32764) << "not open";
    Login(4), Ask(4, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Count(4, MessageId::RoomEntered), 1);
    Login(5), Ask(5, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(5), 32765) << "the last place is kept for another";
    Ask(3, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Last<RoomEntered>(3).expectedUsers, Texts{"user 3"}) << "as it was before he came";
    EXPECT_EQ(Last<ExpectedUsers>(4).users, Texts());

    Ask(5, Request(EnterRoom::Way::Create, "third"));
    Login(6), Ask(6, Request(EnterRoom::Way::Create, "fourth"));
    EXPECT_EQ(Failure(6), 32762) << "the server's limit";
    Login(7, "2"), Ask(7, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(7), 32758) << "rooms of other versions do not exist";

    // The same user once more: first present, then away. The answer takes its time.
    for (const int code : {32746, 32749}) {
        received.clear();
        hall.Open(8, "home", now);
        Ask(8, Wire::Login{.gameVersion = "1", .userId = "user 4"});
        Ask(8, Request(EnterRoom::Way::Join));
        hall.Tick(now += 900);
        EXPECT_EQ(Count(8, MessageId::RequestFailed), 0);
        hall.Tick(now += 100);
        EXPECT_EQ(Failure(8), code);
        hall.Close(8, now);
        hall.Close(4, now);
    }
}

TEST_F(HallTest, WhoIsAwayForTooLongCannotReturn) {
    const auto reenter = [this](ConnectionId client, const RoomEntered& place) {
        if (place.secret != 0) Login(client);
        Ask(client, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    };
    Login(1), Ask(1, Request(EnterRoom::Way::Create));
    std::map<ConnectionId, RoomEntered> places;
    for (const ConnectionId client : {2, 3, 4, 5}) {
        Login(client), Ask(client, Request(EnterRoom::Way::Join));
        places[client] = Last<RoomEntered>(client);
        hall.Close(client, now);
    }
    RoomEntered forged = places[2];
    ++forged.secret;
    reenter(6, forged);
    EXPECT_EQ(Failure(6), 32748) << "the secret proves who comes back";
    hall.Tick(now += 24999);
    reenter(2, places[2]);
    EXPECT_EQ(Count(2, MessageId::RoomReentered), 1);
    EXPECT_TRUE(Last<RoomReentered>(2).wasAway);
    hall.Close(2, now);

    Say(1, ClosePlayer{places[3].actorNumber});
    reenter(3, places[3]);
    EXPECT_EQ(Failure(3), 32748) << "thrown out by the master";
    hall.Tick(now += 1);
    reenter(4, places[4]);
    EXPECT_EQ(Failure(4), 32748) << "the time is over";

    Say(1, Instantiation{.view = RoomView, .data = Encode(List())});
    for (ConnectionId client = 3; client <= 12; ++client)
        Login(client), Ask(client, Request(EnterRoom::Way::Join));
    SaveUp();
    for (ConnectionId client = 1; client <= 12; ++client) {
        for (int i = 0; i < 12; ++i) {
            Say(client, Call{RoomView, false, "Call", Encode(List{Engine::Bytes(32'600)})});
        }
    }
    ASSERT_TRUE(closed.empty());
    reenter(2, places[2]);
    EXPECT_EQ(Failure(2), 32748) << "too far behind";
    for (ConnectionId client = 1; client <= 12; ++client) hall.Close(client, now);
    hall.Tick(now += 25000);
    EXPECT_EQ(hall.RoomCount(), 0) << "a room ends with its last place";
}

// A returning player replaces the connection on which he still seems to be there.
TEST_F(HallTest, AReturnReplacesTheOldConnection) {
    Gather();
    const ConnectionId again = 11;
    Login(again);
    const RoomEntered newcomer = Newcomer();
    Ask(again, ReenterRoom{"room", newcomer.actorNumber, newcomer.secret, newcomer.lastEvent});
    EXPECT_FALSE(Last<RoomReentered>(again).wasAway);
    EXPECT_TRUE(closed.contains(10));
    EXPECT_EQ(Count(Watcher, MessageId::PlayerAway) + Count(Watcher, MessageId::PlayerBack), 0);
}

TEST_F(HallTest, WhoSaysWhatNoGameWouldIsThrownOut) {
    const Engine::Bytes nothing = Encode(List());
    const Engine::Bytes tooLong = Encode(List{Engine::Bytes(MaxArgumentsSize)});
    const auto repeat = [](int count, auto act) {
        return [=](ConnectionId client) {
            for (int i = 0; i < count; ++i) act(client, i);
        };
    };
    const auto raw = [this](Engine::Bytes bytes, Channel channel = Channel::Ordered) {
        return [=, this](ConnectionId client) { hall.Receive(client, bytes, channel, now); };
    };
    const auto name = [this](ConnectionId client, int i) { Say(client, NickName{std::to_string(i)}); };
    const auto instantiate = [this, nothing](ConnectionId client, int i) {
        Say(client, Instantiation{.view = std::int32_t(client * 1000 + 100) + i, .data = nothing});
    };
    const auto callMuch = [this](ConnectionId client, int) {
        Say(client, Call{RoomView, true, "Call", Encode(List{Engine::Bytes(30 << 10)})});
    };
    const auto makeMuch = [this](ConnectionId client, int i) {
        Say(client, Instantiation{.view = std::int32_t(client * 1000 + 100) + i,
                                  .data = Encode(List{Engine::Bytes(30 << 10)})});
    };
    const struct {
        const char* what;
        std::function<void(ConnectionId)> act;
        bool isThrownOut;
    } rows[] = {
        {"a burst of messages", repeat(390, name), false},
        {"too many messages", repeat(410, name), true},
        {"many objects", repeat(31, instantiate), false},
        {"too many objects", repeat(32, instantiate), true},
        {"as much as a newcomer may say", repeat(1, callMuch), false},
        {"more than a newcomer may say", repeat(2, callMuch), true},
        {"many cached calls", [&](ConnectionId client) { SaveUp(), repeat(4, callMuch)(client); }, false},
        {"too many cached calls", [&](ConnectionId client) { SaveUp(), repeat(5, callMuch)(client); }, true},
        {"many objects with much data", [&](ConnectionId client) { SaveUp(), repeat(5, makeMuch)(client); },
         true},
        {"a long nick name", [this](ConnectionId c) { Say(c, NickName{std::string(32, 'x')}); }, false},
        {"a nick name of two lines", [this](ConnectionId c) { Say(c, NickName{"Ann\nBo"}); }, true},
        {"a longer nick name", [this](ConnectionId c) { Say(c, NickName{std::string(33, 'x')}); }, true},
        {"long arguments",
         [&, this](ConnectionId c) {
             Say(c, Call{RoomView, false, "", tooLong});
         },
         true},
        {"long data", [&, this](ConnectionId c) { Say(c, Instantiation{.view = 2500, .data = tooLong}); },
         true},
        {"a place that is no number",
         [&, this](ConnectionId c) {
             Say(c, Instantiation{.view = 2500, .position = {0, std::nanf(""), 0}, .data = nothing});
         },
         true},
        {"a long stream item",
         [this](ConnectionId c) { Stream(c, OwnerView, {Engine::Bytes(MaxStreamSize)}); }, true},
        {"a long message",
         [this](ConnectionId c) {
             Say(c, Properties{0, Encode(Table{{"x", Engine::Bytes(MaxMessageSize)}})});
         },
         true},
        {"values nested too deeply",
         [this](ConnectionId c) {
             Say(c, Call{RoomView, false, "", {1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 0}});
         },
         true},
        {"malformed arguments",
         [this](ConnectionId c) {
             Say(c, Call{RoomView, false, "", {5}});
         },
         true},
        {"malformed properties",
         [this](ConnectionId c) {
             Say(c, Properties{Owner, {1, 2, 3}});
         },
         true},
        {"an empty message", raw({}), true},
        {"an unknown message", raw({99, 0, 0, 0, 1}), true},
        {"an unknown loose message", raw({99}, Channel::Loose), true},
        {"a second login", [this](ConnectionId c) { Ask(c, Wire::Login()); }, true},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        GatherAnew();
        row.act(Owner);
        EXPECT_EQ(closed.contains(Owner), row.isThrownOut);
        if (!row.isThrownOut) continue;
        EXPECT_EQ(closed[Owner], DisconnectCause::DisconnectByServerLogic);
        EXPECT_EQ(Count(Watcher, MessageId::PlayerLeft), 1) << "out at once, not away";
    }
}

// Whoever asks for very much would keep the server busy for seconds: it compares each room with it.
TEST_F(HallTest, NobodySearchesForMoreThanAGameNeeds) {
    const auto search = [this](ConnectionId client, const Table& properties, const std::string& filter) {
        Login(client);
        Ask(client, EnterRandomRoom{.expectedProperties = Encode(properties), .filter = filter});
        return !closed.contains(client);
    };
    const Table much{{"x", Engine::Bytes(5000)}};
    LobbyFilter filter{.mode = "Defuse", .maxState = 199, .levels = Texts(50, "a long name of a level")};
    EXPECT_TRUE(search(1, {}, filter.ToText()));
    filter.levels.resize(500, "a long name of a level");
    EXPECT_FALSE(search(2, {}, filter.ToText()));
    EXPECT_FALSE(search(3, much, ""));
    Login(4);
    hall.Receive(4, Encode(KeepAlive{0, filter.ToText()}), Channel::Loose, now);
    EXPECT_TRUE(closed.contains(4));
}

// Whoever creates rooms and goes away must not fill the server for weeks.
TEST_F(HallTest, NoPlaceIsKeptForLong) {
    auto request = Request(EnterRoom::Way::Create);
    request.playerTimeToLive = std::numeric_limits<std::int32_t>::max();
    Login(1), Ask(1, request);
    hall.Close(1, now);
    hall.Tick(now += 60'000);
    EXPECT_EQ(hall.RoomCount(), 1);
    hall.Tick(now += 240'000);
    EXPECT_EQ(hall.RoomCount(), 0);
}

// One connection could fill all matches with places that nobody uses. But whoever plays beside others, and
// loses his connection with all of them, is to come back.
TEST_F(HallTest, WhoTakesOnePlaceAfterTheOtherKeepsNoneFromOthers) {
    const struct {
        const char* what;
        bool areTogether;
        Milliseconds stay;
        int placesForOthers;
    } cases[] = {
        {"one machine that comes again and again", false, 0, 2},
        {"a school that loses its Wi-Fi", true, 0, 0},
        {"players who have stayed for long", false, 20'000, 0},
    };
    for (const auto& [what, areTogether, stay, placesForOthers] : cases) {
        SCOPED_TRACE(what);
        for (ConnectionId old = 1; old <= 10; ++old) hall.Close(old, now);
        hall.Tick(now += 100'000);
        received.clear();
        auto creation = Request(EnterRoom::Way::Create);
        creation.maxPlayers = 4;
        creation.playerTimeToLive = 100'000;
        Login(1), Ask(1, creation);
        for (const ConnectionId client : {2, 3, 4}) {
            Login(client, "1", "school"), Ask(client, Request(EnterRoom::Way::Join));
            hall.Tick(now += stay);
            if (!areTogether) hall.Close(client, now);
        }
        for (const ConnectionId client : {2, 3, 4}) hall.Close(client, now);
        Say(1, NickName{"Ann"});  // he plays
        int entered = 0;
        for (const ConnectionId client : {5, 6, 7}) {
            Login(client), Ask(client, Request(EnterRoom::Way::Join));
            entered += Count(client, MessageId::RoomEntered);
        }
        EXPECT_EQ(entered, placesForOthers);
        const auto place = Last<RoomEntered>(4);
        Login(8), Ask(8, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
        EXPECT_EQ(Count(8, MessageId::RoomReentered), 1);
    }
}

TEST_F(HallTest, WhoOnlyLooksInAgainHasNotStayed) {
    auto creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 3;
    Login(1), Ask(1, creation);
    Login(2, "1", "school"), Ask(2, Request(EnterRoom::Way::Join));
    hall.Close(2, now);
    const auto place = Last<RoomEntered>(2);
    hall.Tick(now += 21'000);
    Login(3, "1", "school"), Ask(3, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    ASSERT_EQ(Count(3, MessageId::RoomReentered), 1);
    hall.Close(3, now);
    Login(4, "1", "school"), Ask(4, Request(EnterRoom::Way::Join));
    Login(5), Ask(5, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Count(5, MessageId::RoomEntered), 1) << "in the first place of who has taken another one";
}

// With one connection for each place, friends could not come by name, and strangers not at all.
TEST_F(HallTest, WhoNeverSpeaksKeepsNoPlaceFromOthers) {
    auto creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 4;
    Login(1), Ask(1, creation);
    Say(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    for (const ConnectionId client : {2, 3, 4}) {
        Login(client, "1", "crowd"), Ask(client, Request(EnterRoom::Way::Join));
    }
    const auto place = Last<RoomEntered>(4);
    hall.Tick(now += 50'000);
    Say(1, NickName{"Ann"});
    hall.Close(4, now);
    hall.Tick(now += 9'900);
    Login(5, "1", "crowd"), Ask(5, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    ASSERT_EQ(Count(5, MessageId::RoomReentered), 1);
    Login(6), Ask(6, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(6), 32765) << "they may be loading the match";

    hall.Tick(now += 100);
    Ask(6, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Last<RoomEntered>(6).players.size(), 4u);
    EXPECT_EQ(closed, (std::map{std::pair(2u, DisconnectCause::DisconnectByServerLogic)}));
    Login(7), Ask(7, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Count(7, MessageId::RoomEntered), 1);
    EXPECT_TRUE(closed.contains(3));
    Login(8), Ask(8, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(8), 32765) << "one plays, and one has just returned";
    EXPECT_EQ(closed.size(), 2u);
}

TEST_F(HallTest, WhoExpectsAFriendDoesNotTakeHisPlace) {
    auto creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 4;
    Login(1), Ask(1, creation);
    for (const ConnectionId client : {2, 3, 4}) {
        Login(client, "1", "school"), Ask(client, Request(EnterRoom::Way::Join));
        hall.Close(client, now);
    }
    const auto place = Last<RoomEntered>(3);
    auto request = Request(EnterRoom::Way::Join);
    request.expectedUsers = {"user 3"};
    Login(5), Ask(5, request);
    EXPECT_EQ(Count(5, MessageId::RoomEntered), 1) << "in the place of another one";
    Login(6), Ask(6, request);
    EXPECT_EQ(Count(6, MessageId::RoomEntered), 0) << "there is none but his";
    Login(7), Ask(7, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    EXPECT_EQ(Count(7, MessageId::RoomReentered), 1);
}

// Everybody in the room gets the list of those who are expected.
TEST_F(HallTest, NobodyExpectsWhoCannotLogIn) {
    Gather();
    auto request = Request(EnterRoom::Way::Join);
    request.expectedUsers = {std::string(10'000, 'x')};
    Login(10), Ask(10, request);
    EXPECT_EQ(Failure(10), -2);
    Ask(10, EnterRandomRoom{.expectedProperties = Encode(Table()), .expectedUsers = request.expectedUsers});
    EXPECT_EQ(Failure(10), -2);
    request.expectedUsers = Texts(200, std::string(100, 'x'));
    Ask(10, request);
    EXPECT_EQ(Count(10, MessageId::RequestFailed), 3) << "nor so many with long names";
    EXPECT_TRUE(received[Watcher].empty());
}

// A match would look full to all others.
TEST_F(HallTest, WhoLeavesTakesAlongWhomHeExpected) {
    Gather();
    auto request = Request(EnterRoom::Way::Join);
    request.expectedUsers = {"later", "nobody"};
    Login(10), Ask(10, request);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, (Texts{"later", "nobody"}));
    Ask(10, LeaveRoom());
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, Texts{"later"});

    Ask(10, request);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, (Texts{"later", "nobody"}));
    hall.Close(10, now);
    hall.Tick(now += 25'000);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, Texts{"later"}) << "he has not come back";
    Login(10);

    // Who stays does not keep places for nobody either, however often he comes.
    for (int visit = 0; visit < 20; ++visit) {
        request.expectedUsers = {"nobody " + std::to_string(visit)};
        Ask(10, request);
        hall.Tick(now += 20'000);
        Ask(10, LeaveRoom());
    }
    EXPECT_LE(Last<ExpectedUsers>(Watcher).users.size(), 4u);
    hall.Tick(now += 60'000);
    EXPECT_EQ(Last<ExpectedUsers>(Watcher).users, Texts{"later"}) << "whom the room's creator expects";
}

// Whoever waits there would stay alone.
TEST_F(HallTest, NobodyClosesARoomByNamesAlone) {
    EnterRoom creation = Request(EnterRoom::Way::Create);
    creation.maxPlayers = 10;
    Login(1), Ask(1, creation);
    EnterRandomRoom search{.expectedProperties = Encode(Table())};
    for (int i = 0; i < 8; ++i) search.expectedUsers.push_back("nobody " + std::to_string(i));
    Login(2, "1", "crowd"), Ask(2, search);
    ASSERT_EQ(Count(2, MessageId::RoomEntered), 1);
    EXPECT_EQ(Last<ExpectedUsers>(1).users.size(), 5u) << "enough for a party";
    search.expectedUsers.clear();
    for (const ConnectionId client : {3, 4, 5}) {
        Login(client), Ask(client, search);
        EXPECT_EQ(Count(client, MessageId::RoomEntered), 1);
    }
}

// A player's calls outlive his departure, but the room does not grow with each of his visits.
TEST_F(HallTest, CallsOfThoseWhoLeftAreKeptWithinLimits) {
    Gather();
    for (int visit = 0; visit < 6; ++visit) {
        Login(9), Ask(9, Request(EnterRoom::Way::Join));
        numbers[9] = 0;
        SaveUp();
        for (int i = 0; i < 4; ++i) {
            Say(9, Call{RoomView, true, std::to_string(visit), Encode(List{Engine::Bytes(30 << 10)})});
        }
        Ask(9, LeaveRoom());
        hall.Close(9, now);
    }
    size_t size = 0;
    for (const Engine::Bytes& event : Newcomer().cache) size += event.size();
    EXPECT_GT(size, 4u * (30 << 10)) << "the last visit counts";
    EXPECT_LT(size, 130u << 10);
    Say(Master, CallsRemoval{RoomView});
    Say(Master, Destruction{RoomView});
    EXPECT_FALSE(closed.contains(Master));
}

TEST_F(HallTest, ObjectsOfFormerMastersAreKeptWithinLimits) {
    Login(1), Ask(1, Request(EnterRoom::Way::Create));
    std::int32_t view = 0;
    for (ConnectionId master = 1; master <= 30; ++master) {
        Login(master + 1), Ask(master + 1, Request(EnterRoom::Way::Join));
        SaveUp();
        for (int i = 0; i < 4; ++i) {
            Say(master,
                Instantiation{.view = ++view, .name = "Bag", .data = Encode(List{Engine::Bytes(30 << 10)})});
        }
        Ask(master, LeaveRoom());
        hall.Close(master, now);
    }
    EXPECT_TRUE(closed.empty());
    size_t size = 0;
    for (const Engine::Bytes& event : Newcomer().cache) size += event.size();
    EXPECT_GT(size, 1u << 20);
    EXPECT_LT(size, 3u << 19);
}

// Who is seen by his own side alone cannot be hit by the other.
TEST_F(HallTest, WhatIsThereForAllIsHiddenFromNobody) {
    Gather();
    constexpr std::int32_t voice = OwnerView + 1;
    Say(Owner, Instantiation{.view = voice, .name = "Voice", .group = 45, .data = Encode(List())});
    Stream(Owner, voice, {1}, 45);
    EXPECT_EQ(Count(Watcher, MessageId::Stream), 0);
    Stream(Owner, OwnerView, {1}, 45);
    EXPECT_EQ(Count(Watcher, MessageId::Stream), 1);
}

TEST_F(HallTest, StreamsBeyondTheRateAreDropped) {
    Gather();
    for (int i = 0; i < 200; ++i) {
        Stream(Owner, OwnerView);
        now += 10;
    }
    EXPECT_NEAR(Count(Watcher, MessageId::Stream), 60 + 2 * 60, 2);
    EXPECT_TRUE(closed.empty());
}

TEST_F(HallTest, StreamsAreAlsoMeasuredInBytes) {
    Gather();
    for (int i = 0; i < 100; ++i) {
        Stream(Owner, OwnerView, {Engine::Bytes(8000)});
        now += 20;
    }
    EXPECT_NEAR(Count(Watcher, MessageId::Stream), 3 * (64 << 10) / 8000, 2);
    EXPECT_TRUE(closed.empty());
}

// Whatever somebody sends packed, the others can be made to unpack no more than he may say anyway.
TEST_F(HallTest, WhoseSamplesMakeNoSenseIsThrownOut) {
    const Engine::Bytes values = Encode(List{Engine::Bytes(500, 1)});
    const auto send = [&](std::uint8_t sample, const Engine::Bytes& packed) {
        Writer writer;
        writer(PackedStream::Id, PackedStream{.view = OwnerView, .sequence = 1, .sample = sample});
        writer.WriteRaw(packed);
        hall.Receive(Owner, writer.Take(), Channel::Loose, now);
    };
    const struct {
        const char* what;
        Engine::Bytes packed;
        bool isThrownOut;
    } rows[] = {
        {"a sound one", PackLike(values, values), false},
        {"one that holds too much", PackLike(values, Encode(List{Engine::Bytes(MaxSampleSize, 1)})), true},
        {"one that ends too early", {PackLike(values, values)[0]}, true},
        {"one that holds no list", PackLike(values, {{5}}), true},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        packsStreams = true;
        GatherAnew();
        send(0, values);
        hall.Tick(now += 100);
        const StreamSamples samples = Last<StreamSamples>(Watcher);
        ASSERT_EQ(samples.samples.size(), 1u);
        EXPECT_EQ(samples.samples[0].values, values);
        now += 1000;
        send(samples.samples[0].number, row.packed);
        EXPECT_EQ(closed.contains(Owner), row.isThrownOut);
    }
}

TEST_F(HallTest, WhoCannotPackStreamsGetsPlainOnes) {
    const Engine::Bytes values = Encode(List{Engine::Bytes(500, 1)});
    packsStreams = true;
    Gather();
    packsStreams = false;
    Newcomer();
    Writer first, second;
    first(PackedStream::Id, PackedStream{.view = OwnerView, .sequence = 1});
    first.WriteRaw(values);
    hall.Receive(Owner, first.Take(), Channel::Loose, now);
    second(PackedStream::Id, PackedStream{.view = OwnerView, .sequence = 2, .sample = 1});
    second.WriteRaw(PackLike(values, values));
    hall.Receive(Owner, second.Take(), Channel::Loose, now);
    ASSERT_EQ(Count(10, MessageId::Stream), 2);
    EXPECT_TRUE(std::ranges::equal(values, Engine::ByteView(received[10].back()).last(values.size())));
}

// A newcomer may say much at once. Who is thrown out and comes back at once would go on without a pause.
TEST_F(HallTest, ARoomLetsInTenAtOnceAndThenOneASecond) {
    const auto present = [this] {
        int count = 0;
        for (ConnectionId client = 1; client <= 12; ++client) count += Count(client, MessageId::RoomEntered);
        return count;
    };
    for (ConnectionId client = 1; client <= 11; ++client) {
        Login(client);
        if (client % 2 == 1) {
            Ask(client, Request(EnterRoom::Way::JoinOrCreate));
        } else {
            Ask(client, EnterRandomRoom{.expectedProperties = Encode(Table())});
        }
    }
    EXPECT_EQ(present(), 11) << "its creator and ten more";
    Login(12);
    Ask(12, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Failure(12), std::int16_t(RoomErrorCode::NoRandomMatchFound))
        << "who takes any room need not wait";
    Ask(12, Request(EnterRoom::Way::Join));
    Ask(12, Request(EnterRoom::Way::Join));
    EXPECT_EQ(Failure(12), -3) << "he waits already";
    hall.Tick(now += 900);
    EXPECT_EQ(present(), 11);
    hall.Tick(now += 100);
    EXPECT_EQ(present(), 12);
    EXPECT_EQ(Last<RoomEntered>(12).players.size(), 12u);
}

// Seven connections that come and go would close a room, and with it a mode.
TEST_F(HallTest, WhoComesAndGoesHoldsUpOnlyHisOwnNetwork) {
    Gather();
    for (int visit = 0; visit < 50; ++visit) {
        Login(9, "1", "restless"), Ask(9, Request(EnterRoom::Way::Join));
        Ask(9, LeaveRoom());
        hall.Close(9, now);
    }
    for (const ConnectionId client : {10, 11}) {
        Login(client, "1", client == 10 ? "another" : "restless");
        Ask(client, Request(EnterRoom::Way::Join));
        EXPECT_EQ(Count(client, MessageId::RoomEntered), client == 10 ? 1 : 0);
    }
}

TEST_F(HallTest, OneNetworkTakesNeitherAllPlacesNorAllRooms) {
    const auto create = [this](ConnectionId client, const std::string& network) {
        Login(client, "1", network);
        Ask(client, Request(EnterRoom::Way::Create, "of " + std::to_string(client)));
        return Count(client, MessageId::RoomEntered) > 0;
    };
    ASSERT_TRUE(create(1, "alone"));
    for (const ConnectionId client : {2, 3}) ASSERT_TRUE(create(client, "crowd"));
    Login(4, "1", "crowd"), Ask(4, Request(EnterRoom::Way::Join, "of 2"));
    for (ConnectionId client = 5; client <= 12; ++client) Login(client, "1", "crowd");
    ASSERT_TRUE(closed.empty());

    Login(20, "1", "crowd");
    EXPECT_EQ(closed, (std::map{std::pair(20u, DisconnectCause::DisconnectByServerUserLimit)}));
    EXPECT_TRUE(create(21, "newcomer"));
    EXPECT_TRUE(closed.contains(12)) << "the newest of those who are in no room";
    EXPECT_TRUE(closed.contains(3)) << "its room had the fewest players";
    EXPECT_FALSE(create(22, "second newcomer")) << "all have one room";
    EXPECT_EQ(Failure(22), std::int16_t(RoomErrorCode::ServerFull));
    EXPECT_EQ(closed.size(), 3u);
    EXPECT_EQ(hall.RoomCount(), 3);
}

TEST_F(HallTest, SearchesPassOverAMasterWhoHasNeverBegun) {
    const auto finds = [this](ConnectionId client) {
        Login(client), Ask(client, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Count(client, MessageId::RoomEntered) > 0;
    };
    Login(1), Ask(1, Request(EnterRoom::Way::Create));
    hall.Tick(now += 9900);
    EXPECT_TRUE(finds(2)) << "he may be loading";
    Ask(2, LeaveRoom());
    hall.Tick(now += 100);
    EXPECT_FALSE(finds(3));
    Say(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    EXPECT_TRUE(finds(4)) << "a match that has begun is open, however quiet it is";
}

TEST_F(HallTest, AnObjectMakesNoMatchWhileItsStateSaysThatNoneHasBegun) {
    EnterRoom creation = Request(EnterRoom::Way::Create);
    creation.properties = Encode(Table{{"state", std::uint8_t(0)}});
    creation.lobbyKeys = {"state"};
    Login(1), Ask(1, creation);
    Say(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    hall.Tick(now += 10'000);
    const EnterRandomRoom search{.expectedProperties = Encode(Table())};
    Login(2), Ask(2, search);
    EXPECT_EQ(Count(2, MessageId::RoomEntered), 0);
    Say(1, Properties{0, Encode(Table{{"state", std::uint8_t(10)}})});
    Ask(2, search);
    EXPECT_EQ(Count(2, MessageId::RoomEntered), 1);
}

// One machine can send visitors without an end. All of them would be kept for as long as the room lasts.
TEST_F(HallTest, ARoomForgetsFromWhomItWasHiddenBeforeVeryManyOthers) {
    Gather();
    const auto finds = [this](ConnectionId visitor) {
        received.clear();
        Ask(visitor, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Count(visitor, MessageId::RoomEntered) > 0;
    };
    const auto visit = [&](ConnectionId visitor) {
        now += 10;
        Login(visitor, "1", "network " + std::to_string(visitor));
        EXPECT_TRUE(finds(visitor));
        Say(visitor, Visibility{false});
        Ask(visitor, LeaveRoom());
    };
    visit(10);
    EXPECT_FALSE(finds(10));
    for (ConnectionId visitor = 100; visitor < 1100; ++visitor) {
        visit(visitor);
        hall.Close(visitor, now);
    }
    EXPECT_TRUE(finds(10));
}

// He could keep a whole mode waiting: searches lead to the oldest room.
TEST_F(HallTest, NobodyWaitsForAMasterWhoSaysNothing) {
    for (const ConnectionId client : {1, 2, 3}) {
        Login(client);
        Ask(client, Request(EnterRoom::Way::JoinOrCreate));
        now += 100;
    }
    Say(2, NickName{"Bo"});
    hall.Tick(now += 10'000);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 0) << "all of them may be loading";
    Say(3, Groups());
    hall.Tick(now += 900);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 0) << "so may the master be at any moment";
    hall.Tick(now += 100);
    EXPECT_EQ(Last<MasterChanged>(3).attendance.master, 3) << "he waits";

    Say(2, Groups());
    for (int i = 0; i < 50; ++i) {
        EXPECT_EQ(Count(3, MessageId::MasterChanged), 1);
        Say(3, NickName{"Ann"});
        hall.Tick(now += 100);
    }
    EXPECT_EQ(Last<MasterChanged>(3).attendance.master, 2) << "the other one was ready, and only talks";
    Say(2, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    EXPECT_EQ(Count(3, MessageId::Instantiation), 1);
    Say(1, Groups());
    hall.Tick(now += 60'000);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 2) << "the match has begun";
}

// Searches lead to such a match: all who come would wait for him.
TEST_F(HallTest, WhoNeverSpeaksDoesNotKeepAMatchThatOthersHaveLeftToHim) {
    Login(1), Ask(1, Request(EnterRoom::Way::Create));
    Say(1, Instantiation{.view = RoomView, .name = "Manager", .data = Encode(List())});
    for (const ConnectionId client : {2, 3}) Login(client), Ask(client, Request(EnterRoom::Way::Join));
    Ask(1, LeaveRoom());
    ASSERT_EQ(Last<PlayerLeft>(3).attendance.master, 2);
    Say(3, Groups());
    hall.Tick(now += 59'900);
    EXPECT_EQ(Count(3, MessageId::MasterChanged), 0) << "he may be loading it";
    Say(3, NickName{"Ann"});
    hall.Tick(now += 100);
    EXPECT_EQ(Last<MasterChanged>(3).attendance.master, 3);
}

TEST_F(HallTest, WhoStillLoadsTheMatchDoesNotLeadOthersWhoPlayIt) {
    Gather();
    Say(Other, Groups());
    Ask(Master, LeaveRoom());
    EXPECT_EQ(Last<PlayerLeft>(Watcher).attendance.master, Other);
    Ask(Other, LeaveRoom());
    EXPECT_EQ(Last<PlayerLeft>(Watcher).attendance.master, Owner) << "there is nobody else";
}

// Who returns keeps what he had: losing the connection is no way to say more.
TEST_F(HallTest, AReturnBringsNoNewAllowance) {
    Gather();
    const RoomEntered place = Newcomer();
    const Call much{RoomView, false, "Call", Encode(List{Engine::Bytes(30 << 10)})};
    Say(10, much);
    hall.Close(10, now);
    Login(10), Ask(10, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    ASSERT_EQ(Count(10, MessageId::RoomReentered), 1);
    Say(10, much);
    EXPECT_TRUE(closed.contains(10));
}

// A few bytes bring the whole truth back, again and again.
TEST_F(HallTest, NobodyIsCorrectedForEver) {
    Gather();
    SaveUp();
    Say(Master, Properties{0, Encode(Table{{"much", Engine::Bytes(300 << 10)}})});
    const Properties wrong{0, Encode(Table{{"much", nullptr}})};
    for (int i = 0; i < 3; ++i) Say(Other, wrong);
    EXPECT_FALSE(closed.contains(Other)) << "a master who is none any more";
    Say(Other, wrong);
    EXPECT_TRUE(closed.contains(Other));
}

// Else a handful of connections push out of the room's log what somebody has missed, and he cannot return.
TEST_F(HallTest, WhoIsCorrectedAllTheTimeKeepsNobodyFromReturning) {
    Login(1), Ask(1, Request(EnterRoom::Way::Create));
    Login(2), Ask(2, Request(EnterRoom::Way::Join));
    const RoomEntered place = Last<RoomEntered>(2);
    hall.Close(2, now);
    Say(1, Properties{0, Encode(Table{{"much", Engine::Bytes(30 << 10)}})});
    const Properties wrong{0, Encode(Table{{"much", nullptr}})};
    for (ConnectionId client = 3; client <= 9; ++client) {
        Login(client, "1", "crowd"), Ask(client, Request(EnterRoom::Way::Join));
        for (int i = 0; i < 50; ++i) Say(client, wrong);
        EXPECT_TRUE(closed.contains(client));
    }
    Login(10), Ask(10, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    EXPECT_EQ(Count(10, MessageId::RoomReentered), 1);
}

TEST_F(HallTest, MessagesExpire) {
    Gather();
    const Call hit{OwnerView, false, "Hit", Encode(List())};
    Say(Other, hit, std::uint32_t(now));
    EXPECT_EQ(Count(Watcher, MessageId::Call), 1);
    Say(Other, hit, std::uint32_t(now - 1));
    EXPECT_EQ(Count(Watcher, MessageId::Call), 1);
}

TEST_F(HallTest, TheMasterCanThrowHimselfOut) {
    Gather();
    Say(Master, ClosePlayer{Master});
    EXPECT_EQ(closed[Master], DisconnectCause::DisconnectByServerLogic);
    EXPECT_EQ(Last<PlayerLeft>(Watcher).attendance.master, Owner);
    Login(Master);
    Ask(Master, EnterRandomRoom{.expectedProperties = Encode(Table())});
    EXPECT_EQ(Failure(Master), 32760) << "a search has led him back";
}

TEST_F(HallTest, FullServersSaySo) {
    for (ConnectionId client = 1; client <= 13; ++client) Login(client);
    EXPECT_EQ(closed.size(), 1u);
    EXPECT_EQ(closed[13], DisconnectCause::DisconnectByServerUserLimit);
}

TEST_F(HallTest, WhoNeverLogsInIsClosed) {
    hall.Open(1, "home", now);
    Ask(1, EnterLobby());
    EXPECT_TRUE(closed.contains(1));
    hall.Open(2, "home", now);
    hall.Tick(now += 5001);
    EXPECT_TRUE(closed.contains(2));
}

TEST_F(HallTest, RandomJoinsTakeTheOldestRoomThatFits) {
    const auto create = [this](ConnectionId client, const std::string& name, const Table& properties) {
        auto request = Request(EnterRoom::Way::Create, name);
        request.maxPlayers = 3;
        request.properties = Encode(properties);
        request.lobbyKeys = {"mode", "level", "state", "sandbox"};
        Login(client), Ask(client, request);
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
        Ask(3, EnterRandomRoom{.expectedProperties = Encode(Table()), .maxPlayers = 3, .filter = text});
        EXPECT_EQ(Count(3, MessageId::RoomEntered), row.room.empty() ? 0 : 1);
        if (!row.room.empty()) {
            EXPECT_EQ(Last<RoomEntered>(3).name, row.room);
        }
        Ask(3, LeaveRoom());
    }

    // He was not admitted: he hides the room from himself, not from others.
    EnterRandomRoom any{.expectedProperties = Encode(Table{{"mode", "Defuse"}}), .maxPlayers = 0};
    Ask(3, any);
    EXPECT_EQ(Last<RoomEntered>(3).name, "old");
    Say(3, Visibility{false});
    Ask(3, LeaveRoom());
    Ask(3, any);
    EXPECT_EQ(Last<RoomEntered>(3).name, "new");
    Login(4), Ask(4, any);
    EXPECT_EQ(Last<RoomEntered>(4).name, "old");
}

TEST_F(HallTest, OfThoseWhoWaitAloneOnlyTheLaterOnesHearOfABetterRoom) {
    Login(1), OpenMatch(1, "1");
    Login(2), OpenMatch(2, "2");
    Login(3), OpenMatch(3, "3", "Deathmatch");
    EXPECT_FALSE(HasBetterRoom(1));
    EXPECT_TRUE(HasBetterRoom(2));
    EXPECT_FALSE(HasBetterRoom(2, ""));
    EXPECT_FALSE(HasBetterRoom(2, "mode = 'Defuse' OR 1 = 1"));
    EXPECT_FALSE(HasBetterRoom(3, LobbyFilter{.mode = "Deathmatch", .maxState = 199}.ToText()));
    // A match that has found players is worth going to, however young it is.
    Login(4), Ask(4, Request(EnterRoom::Way::Join, "2"));
    EXPECT_FALSE(HasBetterRoom(1)) << "he may be one who never loads it";
    Say(4, Groups());
    EXPECT_TRUE(HasBetterRoom(1));
}

// One connection in each room would keep apart all who wait there.
TEST_F(HallTest, WhoDoesNotLoadTheMatchIsNoCompany) {
    Login(1), OpenMatch(1, "old");
    Login(2), OpenMatch(2, "new");
    Login(3), Ask(3, Request(EnterRoom::Way::Join, "new"));
    Say(3, Groups());
    Login(4), Ask(4, Request(EnterRoom::Way::Join, "old"));
    EXPECT_TRUE(HasBetterRoom(1));
    Ask(1, LeaveRoom());
    EXPECT_FALSE(HasBetterRoom(2)) << "nobody plays there";
}

// His opponent may have left him in the middle of the match.
TEST_F(HallTest, WhoWaitsAloneIsLedToWhoeverPlaysAlone) {
    Login(1), OpenMatch(1, "old");
    Login(2), OpenMatch(2, "new");
    EXPECT_FALSE(HasBetterRoom(1));
    Say(2, Properties{0, Encode(Table{{"state", std::uint8_t(30)}})});
    EXPECT_TRUE(HasBetterRoom(1));
}

// A changed game could else shut in a player who waits: with connections that never play, or as his master.
TEST_F(HallTest, WhomNobodyCanReachGoesToOthersHimself) {
    Login(1), OpenMatch(1, "old", "Defuse", 3);
    Login(2), OpenMatch(2, "new", "Defuse", 3);
    for (const bool isVisible : {true, false, true}) {
        Say(1, Visibility{isVisible});
        EXPECT_EQ(HasBetterRoom(1), !isVisible);
    }
    for (const ConnectionId idle : {3, 4}) {
        EXPECT_FALSE(HasBetterRoom(1));
        Login(idle), Ask(idle, Request(EnterRoom::Way::Join, "old"));
        Say(idle, Groups());
    }
    EXPECT_TRUE(HasBetterRoom(1));
    EXPECT_FALSE(HasBetterRoom(2)) << "there is no place for him";
}

TEST_F(HallTest, WhoGoesToABetterRoomIsNotLedBack) {
    Login(1), OpenMatch(1, "old");
    Login(2), Ask(2, Request(EnterRoom::Way::Join, "old"));
    Login(3), OpenMatch(3, "new");
    Login(4), Ask(4, Request(EnterRoom::Way::Join, "new"));
    Say(4, Groups());
    const auto searchAgain = [this] {
        Ask(1, LeaveRoom());
        Ask(1, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Last<RoomEntered>(1).name;
    };
    EXPECT_EQ(searchAgain(), "old") << "he may have left by mistake";
    Say(1, Groups());
    ASSERT_TRUE(HasBetterRoom(1));
    EXPECT_EQ(searchAgain(), "new");
    EXPECT_EQ(searchAgain(), "new") << "there was none better than this";
}

TEST_F(HallTest, WhoWaitsAloneIsLedToWhoeverHasGivenUpHisRoom) {
    Login(1), OpenMatch(1, "old");
    Login(2), Ask(2, Request(EnterRoom::Way::Join, "old"));
    Say(2, Visibility{false});
    Ask(2, LeaveRoom());
    OpenMatch(2, "new");
    EXPECT_TRUE(HasBetterRoom(1));
    EXPECT_FALSE(HasBetterRoom(2));
}

TEST_F(HallTest, WhoSearchAtTheSameMomentEndInOneRoomAsLongAsItHasPlaces) {
    for (ConnectionId client = 1; client <= 5; ++client) {
        auto creation = Request(EnterRoom::Way::Create, "of " + std::to_string(client));
        creation.maxPlayers = 4;
        Writer otherwise;
        otherwise(creation);
        Login(client);
        Ask(client, EnterRandomRoom{.expectedProperties = Encode(Table()), .otherwise = otherwise.Take()});
        const auto answer = Last<RoomEntered>(client);
        EXPECT_EQ(answer.name, client <= 4 ? "of 1" : "of 5");
        EXPECT_EQ(answer.created, client == 1 || client == 5);
    }
}

}  // namespace
