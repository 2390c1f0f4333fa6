#include "HallFixture.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

using RoomRightsTest = HallFixture;

TEST_F(RoomRightsTest, EachActionIsLimitedToThoseWhoMayDoIt) {
    const Engine::Bytes nothing = Encode(List());
    const Engine::Bytes changes = Encode(Table{{"mvpCount", 2}});
    const auto say = [this](auto message) {
        return [=, this](ConnectionId client) { SendRoomMessage(client, message); };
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
        SendRequest(10, EnterRandomRoom{.expectedProperties = Encode(Table())});
        return Count(10, MessageId::RequestFailed) > 0;
    };
    const struct {
        const char* act;
        std::function<void(ConnectionId)> carryOut;
        std::function<bool()> hasHappened;
        std::set<ConnectionId> allowed;
    } rows[] = {
        {"room properties", say(Properties{0, changes}), isSeen(MessageId::Properties), {Master}},
        {"the owner's properties",
         say(Properties{Owner, changes}),
         isSeen(MessageId::Properties),
         {Master, Owner}},
        {"a disconnected player's properties",
         say(Properties{Absent, changes}),
         isSeen(MessageId::Properties),
         {Master}},
        {"the expected users", say(ExpectedUsers()), isSeen(MessageId::ExpectedUsers), {Master}},
        {"kicking a player", say(ClosePlayer{Other}), isSeen(MessageId::PlayerLeft), {Master}},
        {"kicking a disconnected player", say(ClosePlayer{Absent}), isSeen(MessageId::PlayerLeft), {Master}},
        {"hiding the room from all", say(Visibility{false}), isHidden, {Master}},
        {"a room object",
         say(Instantiation{.view = 6, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {Master}},
        {"an object of the owner",
         say(Instantiation{.view = 2002, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {Owner}},
        {"a taken view id",
         say(Instantiation{.view = OwnerView, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {}},
        {"an invalid view id",
         say(Instantiation{.view = 2000, .data = nothing}),
         isSeen(MessageId::Instantiation),
         {}},
        {"destroying a room object", say(Destruction{RoomView}), isSeen(MessageId::Destruction), {Master}},
        {"destroying the owner's object",
         say(Destruction{OwnerView}),
         isSeen(MessageId::Destruction),
         {Owner}},
        {"destroying a disconnected player's object",
         say(Destruction{AbsentView}),
         isSeen(MessageId::Destruction),
         {Master}},
        {"removing the calls of a room object", say(CallsRemoval{RoomView}), hasNoCalls(RoomView), {Master}},
        {"removing the calls of the owner's object", say(CallsRemoval{OwnerView}), hasNoCalls(OwnerView), {}},
        {"removing the calls of a disconnected player's object",
         say(CallsRemoval{AbsentView}),
         hasNoCalls(AbsentView),
         {Master}},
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
        {"a new name", say(NickName{"Ann"}), isSeen(MessageId::NickName), {Master, Owner, Other}},
    };
    for (const auto& row : rows) {
        for (const ConnectionId client : {Master, Owner, Other}) {
            SCOPED_TRACE(std::string(row.act) + " by " + std::to_string(client));
            GatherInNewRoom();
            row.carryOut(client);
            EXPECT_EQ(row.hasHappened(), row.allowed.contains(client));
            EXPECT_FALSE(closed.contains(client));
        }
    }
}

TEST_F(RoomRightsTest, TheMasterMayOnlyChangeTheMvpCountOfOthers) {
    Gather();
    SendRoomMessage(Owner, Properties{Owner, Encode(Table{{"team", std::uint8_t(1)}, {"mvpCount", 1}})});
    received.clear();
    for (const Table& change : {Table{{"team", std::uint8_t(2)}}, Table{{"mvpCount", "many"}},
                                Table{{"money", 0}}, Table{{"mvpCount", 2}, {"uid", "mine"}}}) {
        SendRoomMessage(Master, Properties{Owner, Encode(change)});
    }
    EXPECT_TRUE(received[Watcher].empty());
    EXPECT_EQ(ToText(DecodeTable(Last<Properties>(Master).changes, nullptr)), "{mvpCount: 1, uid: null}");
    SendRoomMessage(Master, Properties{Owner, Encode(Table{{"mvpCount", 2}})});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1);
}

// A modified master client could make all others load one level after another.
TEST_F(RoomRightsTest, ARoomKeepsItsLevel) {
    EnterRoom request = Request(EnterRoom::Way::Create);
    request.properties = Encode(Table{{"level", "Quarry"}, {"state", std::uint8_t(0)}});
    Login(Master), SendRequest(Master, request);
    Login(Watcher), SendRequest(Watcher, Request(EnterRoom::Way::Join));
    received.clear();
    SendRoomMessage(Master, Properties{0, Encode(Table{{"state", std::uint8_t(10)}, {"level", "Harbor"}})});
    EXPECT_TRUE(received[Watcher].empty());
    EXPECT_EQ(DecodeTable(Last<Properties>(Master).changes, nullptr)->Get("level", std::string()), "Quarry");
    SendRoomMessage(Master, Properties{0, Encode(Table{{"state", std::uint8_t(10)}})});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1);
}

TEST_F(RoomRightsTest, NoMasterCanDestroyTheObjectsThatAMatchShares) {
    Login(1), OpenMatch(1, "match");
    Login(2), SendRequest(2, Request(EnterRoom::Way::Join, "match"));
    SendRoomMessage(1, Instantiation{.view = 1, .name = "BombManager", .data = Encode(List())});
    SendRoomMessage(1, Destruction{1});
    EXPECT_EQ(Count(2, MessageId::Destruction), 0);
    EXPECT_EQ(Last<Instantiation>(1).name, "BombManager");
}

// Players whose change is refused have already changed their own copy. They get the actual state back, and
// nobody else notices.
TEST_F(RoomRightsTest, RefusedChangesAreCorrected) {
    Gather();
    SendRoomMessage(Other, Properties{0, Encode(Table{{"round", 9}, {"new", true}})});
    EXPECT_EQ(ToText(DecodeTable(Last<Properties>(Other).changes, nullptr)), "{round: 1, new: null}");

    SendRoomMessage(Other, Instantiation{.view = 6, .data = Encode(List())});
    EXPECT_EQ(Last<Destruction>(Other).view, 6);

    SendRoomMessage(Other, Destruction{RoomView});
    EXPECT_EQ(Last<Instantiation>(Other).name, "Manager");
    EXPECT_EQ(Last<Call>(Other).view, RoomView);
    EXPECT_TRUE(received[Watcher].empty());

    const Engine::Bytes tooMuch = Encode(Table{{"avatar", Engine::Bytes(MaxPlayerTableSize)}});
    SendRoomMessage(Owner, Properties{Owner, tooMuch});
    EXPECT_EQ(ToText(DecodeTable(Last<Properties>(Owner).changes, nullptr)), "{avatar: null}");
    EXPECT_TRUE(received[Watcher].empty());
    SendRoomMessage(Master, Properties{0, tooMuch});
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 1) << "the room's table has the limit of a player's";
    for (const char* key : {"one", "two", "three"}) {
        RefillAllowances();
        SendRoomMessage(Master, Properties{0, Encode(Table{{key, Engine::Bytes(230 << 10)}})});
    }
    EXPECT_EQ(Count(Watcher, MessageId::Properties), 3);
    EXPECT_LT(Last<Properties>(Master).changes.size(), 20u) << "the last change was accepted";
}

// A change may repeat one key as often as it likes; the answer contains its value once.
TEST_F(RoomRightsTest, ACorrectionIsNoLongerThanTheActualState) {
    Gather();
    SendRoomMessage(Master, Properties{0, Encode(Table{{"much", Engine::Bytes(10000)}})});
    Writer writer;
    writer.WriteLength(1000);
    for (int i = 0; i < 1000; ++i) {
        writer.WriteKey("much");
        writer.WriteValue(nullptr);
    }
    SendRoomMessage(Other, Properties{0, writer.Take()});
    EXPECT_LT(received[Other].back().size(), 11000u);
    EXPECT_EQ(DecodeTable(Last<Properties>(Other).changes, nullptr)->Get("much", Engine::Bytes()).size(),
              10000u);
}

// A few bytes can request the complete state, again and again.
TEST_F(RoomRightsTest, RepeatedCorrectionsGetAClientKicked) {
    Gather();
    RefillAllowances();
    SendRoomMessage(Master, Properties{0, Encode(Table{{"much", Engine::Bytes(300 << 10)}})});
    const Properties wrong{0, Encode(Table{{"much", nullptr}})};
    for (int i = 0; i < 3; ++i) SendRoomMessage(Other, wrong);
    EXPECT_FALSE(closed.contains(Other)) << "the client was kicked for only a few refused changes";
    SendRoomMessage(Other, wrong);
    EXPECT_TRUE(closed.contains(Other));
}

// Corrections fill the room's log. Without a limit, a few connections could keep disconnected players from
// returning.
TEST_F(RoomRightsTest, RepeatedCorrectionsDoNotKeepOthersFromReturning) {
    Login(1), SendRequest(1, Request(EnterRoom::Way::Create));
    Login(2), SendRequest(2, Request(EnterRoom::Way::Join));
    const RoomEntered place = Last<RoomEntered>(2);
    hall.Close(2, now);
    SendRoomMessage(1, Properties{0, Encode(Table{{"much", Engine::Bytes(30 << 10)}})});
    const Properties wrong{0, Encode(Table{{"much", nullptr}})};
    for (ConnectionId client = 3; client <= 9; ++client) {
        Login(client, "1", "crowd"), SendRequest(client, Request(EnterRoom::Way::Join));
        for (int i = 0; i < 50; ++i) SendRoomMessage(client, wrong);
        EXPECT_TRUE(closed.contains(client));
    }
    Login(10), SendRequest(10, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    EXPECT_EQ(Count(10, MessageId::RoomReentered), 1);
}

// A modified client could try to hide its player from the other team.
TEST_F(RoomRightsTest, ObjectsForEverybodyAreHiddenFromNobody) {
    Gather();
    constexpr std::int32_t voice = OwnerView + 1;
    SendRoomMessage(Owner,
                    Instantiation{.view = voice, .name = "Voice", .group = 45, .data = Encode(List())});
    Stream(Owner, voice, {1}, 45);
    EXPECT_EQ(Count(Watcher, MessageId::Stream), 0);
    Stream(Owner, OwnerView, {1}, 45);
    EXPECT_EQ(Count(Watcher, MessageId::Stream), 1);
}

}  // namespace
