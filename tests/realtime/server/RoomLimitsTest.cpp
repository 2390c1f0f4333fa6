#include "HallFixture.h"
#include "realtime/codec/DeltaPacking.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

using RoomLimitsTest = HallFixture;

TEST_F(RoomLimitsTest, ClientsThatSendWhatNoGameWouldAreKicked) {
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
    const auto name = [this](ConnectionId client, int i) {
        SendRoomMessage(client, NickName{std::to_string(i)});
    };
    const auto instantiate = [this, nothing](ConnectionId client, int i) {
        SendRoomMessage(client,
                        Instantiation{.view = std::int32_t(client * 1000 + 100) + i, .data = nothing});
    };
    const auto callMuch = [this](ConnectionId client, int) {
        SendRoomMessage(client, Call{RoomView, true, "Call", Encode(List{Engine::Bytes(30 << 10)})});
    };
    const auto makeMuch = [this](ConnectionId client, int i) {
        SendRoomMessage(client, Instantiation{.view = std::int32_t(client * 1000 + 100) + i,
                                              .data = Encode(List{Engine::Bytes(30 << 10)})});
    };
    const auto nest = [](int tables) {
        Value value = 1;
        for (int i = 0; i < tables; i++) value = MakeTable({{"x", value}});
        return Encode(Table{{"x", value}});
    };
    const struct {
        const char* what;
        std::function<void(ConnectionId)> act;
        bool isKicked;
    } rows[] = {
        {"a burst of messages", repeat(390, name), false},
        {"too many messages", repeat(410, name), true},
        {"many objects", repeat(31, instantiate), false},
        {"too many objects", repeat(32, instantiate), true},
        {"as much as a new player may send", repeat(1, callMuch), false},
        {"more than a new player may send", repeat(2, callMuch), true},
        {"many cached calls", [&](ConnectionId client) { RefillAllowances(), repeat(4, callMuch)(client); },
         false},
        {"too many cached calls",
         [&](ConnectionId client) { RefillAllowances(), repeat(5, callMuch)(client); }, true},
        {"objects with too much data",
         [&](ConnectionId client) { RefillAllowances(), repeat(5, makeMuch)(client); }, true},
        {"a long nick name", [this](ConnectionId c) { SendRoomMessage(c, NickName{std::string(32, 'x')}); },
         false},
        {"a nick name of two lines", [this](ConnectionId c) { SendRoomMessage(c, NickName{"Ann\nBo"}); },
         true},
        {"a nick name that is too long",
         [this](ConnectionId c) { SendRoomMessage(c, NickName{std::string(33, 'x')}); }, true},
        {"long arguments",
         [&, this](ConnectionId c) {
             SendRoomMessage(c, Call{RoomView, false, "", tooLong});
         },
         true},
        {"long data",
         [&, this](ConnectionId c) { SendRoomMessage(c, Instantiation{.view = 2500, .data = tooLong}); },
         true},
        {"a position that is not finite",
         [&, this](ConnectionId c) {
             SendRoomMessage(c,
                             Instantiation{.view = 2500, .position = {0, std::nanf(""), 0}, .data = nothing});
         },
         true},
        {"a long stream item",
         [this](ConnectionId c) { Stream(c, OwnerView, {Engine::Bytes(MaxStreamSize)}); }, true},
        {"a long message",
         [this](ConnectionId c) {
             SendRoomMessage(c, Properties{0, Encode(Table{{"x", Engine::Bytes(MaxMessageSize)}})});
         },
         true},
        {"values nested too deeply",
         [this](ConnectionId c) {
             SendRoomMessage(
                 c, Call{RoomView, false, "", {1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 1, 12, 0}});
         },
         true},
        {"a player's values that still fit into the room's table",
         [&, this](ConnectionId c) {
             SendRoomMessage(c, Properties{Owner, nest(5)});
         },
         false},
        {"a player's values that are nested too deeply for the room's table",
         [&, this](ConnectionId c) {
             SendRoomMessage(c, Properties{Owner, nest(6)});
         },
         true},
        {"malformed arguments",
         [this](ConnectionId c) {
             SendRoomMessage(c, Call{RoomView, false, "", {5}});
         },
         true},
        {"malformed properties",
         [this](ConnectionId c) {
             SendRoomMessage(c, Properties{Owner, {1, 2, 3}});
         },
         true},
        {"an empty message", raw({}), true},
        {"an unknown message", raw({99, 0, 0, 0, 1}), true},
        {"an unknown unreliable message", raw({99}, Channel::Unreliable), true},
        {"a second login", [this](ConnectionId c) { SendRequest(c, Wire::Login()); }, true},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        GatherInNewRoom();
        row.act(Owner);
        EXPECT_EQ(closed.contains(Owner), row.isKicked);
        if (!row.isKicked) continue;
        EXPECT_EQ(closed[Owner], DisconnectCause::DisconnectByServerLogic);
        EXPECT_EQ(Count(Watcher, MessageId::PlayerLeft), 1) << "the kicked player kept their place";
    }
}

// Searches are compared with each room, so a very long one would keep the server busy for seconds.
TEST_F(RoomLimitsTest, SearchesCannotBeLongerThanAGameNeeds) {
    const auto search = [this](ConnectionId client, const Table& properties, const std::string& filter) {
        Login(client);
        SendRequest(client, EnterRandomRoom{.expectedProperties = Encode(properties), .filter = filter});
        return !closed.contains(client);
    };
    const Table much{{"x", Engine::Bytes(5000)}};
    LobbyFilter filter{.mode = "Defuse", .maxState = 199, .levels = Texts(50, "a long name of a level")};
    EXPECT_TRUE(search(1, {}, filter.ToText()));
    filter.levels.resize(500, "a long name of a level");
    EXPECT_FALSE(search(2, {}, filter.ToText()));
    EXPECT_FALSE(search(3, much, ""));
    Login(4);
    hall.Receive(4, Encode(KeepAlive{0, filter.ToText()}), Channel::Unreliable, now);
    EXPECT_TRUE(closed.contains(4));
}

// A player's calls remain after the player leaves, but the room must not grow with each visit.
TEST_F(RoomLimitsTest, TheCallsOfFormerPlayersAreLimited) {
    Gather();
    for (int visit = 0; visit < 6; ++visit) {
        Login(9), SendRequest(9, Request(EnterRoom::Way::Join));
        numbers[9] = 0;
        RefillAllowances();
        for (int i = 0; i < 4; ++i) {
            SendRoomMessage(
                9, Call{RoomView, true, std::to_string(visit), Encode(List{Engine::Bytes(30 << 10)})});
        }
        SendRequest(9, LeaveRoom());
        hall.Close(9, now);
    }
    size_t size = 0;
    for (const Engine::Bytes& event : Newcomer().cache) size += event.size();
    EXPECT_GT(size, 4u * (30 << 10)) << "the calls of the last visit are missing";
    EXPECT_LT(size, 130u << 10);
    SendRoomMessage(Master, CallsRemoval{RoomView});
    SendRoomMessage(Master, Destruction{RoomView});
    EXPECT_FALSE(closed.contains(Master));
}

TEST_F(RoomLimitsTest, TheObjectsOfFormerMastersAreLimited) {
    Login(1), SendRequest(1, Request(EnterRoom::Way::Create));
    std::int32_t view = 0;
    for (ConnectionId master = 1; master <= 30; ++master) {
        Login(master + 1), SendRequest(master + 1, Request(EnterRoom::Way::Join));
        RefillAllowances();
        for (int i = 0; i < 4; ++i) {
            SendRoomMessage(
                master,
                Instantiation{.view = ++view, .name = "Bag", .data = Encode(List{Engine::Bytes(30 << 10)})});
        }
        SendRequest(master, LeaveRoom());
        hall.Close(master, now);
    }
    EXPECT_TRUE(closed.empty());
    size_t size = 0;
    for (const Engine::Bytes& event : Newcomer().cache) size += event.size();
    EXPECT_GT(size, 1u << 20);
    EXPECT_LT(size, 3u << 19);
}

TEST_F(RoomLimitsTest, StreamsBeyondTheRateAreDropped) {
    Gather();
    for (int i = 0; i < 200; ++i) {
        Stream(Owner, OwnerView);
        now += 10;
    }
    EXPECT_NEAR(Count(Watcher, MessageId::Stream), 60 + 2 * 60, 2);
    EXPECT_TRUE(closed.empty());
}

TEST_F(RoomLimitsTest, StreamsAreAlsoLimitedInBytes) {
    Gather();
    for (int i = 0; i < 100; ++i) {
        Stream(Owner, OwnerView, {Engine::Bytes(8000)});
        now += 20;
    }
    EXPECT_NEAR(Count(Watcher, MessageId::Stream), 3 * (64 << 10) / 8000, 2);
    EXPECT_TRUE(closed.empty());
}

// Packing must not be a way around the limits.
TEST_F(RoomLimitsTest, InvalidSamplesGetTheirSenderKicked) {
    const Engine::Bytes values = Encode(List{Engine::Bytes(500, 1)});
    const auto send = [&](std::uint8_t sample, const Engine::Bytes& packed) {
        Writer writer;
        writer(PackedStream::Id, PackedStream{.view = OwnerView, .sequence = 1, .sample = sample});
        writer.WriteRaw(packed);
        hall.Receive(Owner, writer.Take(), Channel::Unreliable, now);
    };
    const struct {
        const char* what;
        Engine::Bytes packed;
        bool isKicked;
    } rows[] = {
        {"a valid one", PackDelta(values, values), false},
        {"one that contains too much", PackDelta(values, Encode(List{Engine::Bytes(MaxSampleSize, 1)})),
         true},
        {"one that ends too early", {PackDelta(values, values)[0]}, true},
        {"one that does not contain a list", PackDelta(values, {{5}}), true},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        packsStreams = true;
        GatherInNewRoom();
        send(0, values);
        hall.Tick(now += 100);
        const StreamSamples samples = Last<StreamSamples>(Watcher);
        ASSERT_EQ(samples.samples.size(), 1u);
        EXPECT_EQ(samples.samples[0].values, values);
        now += 1000;
        send(samples.samples[0].number, row.packed);
        EXPECT_EQ(closed.contains(Owner), row.isKicked);
    }
}

TEST_F(RoomLimitsTest, ClientsThatCannotPackStreamsGetPlainOnes) {
    const Engine::Bytes values = Encode(List{Engine::Bytes(500, 1)});
    packsStreams = true;
    Gather();
    packsStreams = false;
    Newcomer();
    Writer first, second;
    first(PackedStream::Id, PackedStream{.view = OwnerView, .sequence = 1});
    first.WriteRaw(values);
    hall.Receive(Owner, first.Take(), Channel::Unreliable, now);
    second(PackedStream::Id, PackedStream{.view = OwnerView, .sequence = 2, .sample = 1});
    second.WriteRaw(PackDelta(values, values));
    hall.Receive(Owner, second.Take(), Channel::Unreliable, now);
    ASSERT_EQ(Count(10, MessageId::Stream), 2);
    EXPECT_TRUE(std::ranges::equal(values, Engine::ByteView(received[10].back()).last(values.size())));
}

// Returning players keep the allowance that they had: losing the connection must not let them send more.
TEST_F(RoomLimitsTest, ReconnectingDoesNotRenewTheAllowance) {
    Gather();
    const RoomEntered place = Newcomer();
    const Call much{RoomView, false, "Call", Encode(List{Engine::Bytes(30 << 10)})};
    SendRoomMessage(10, much);
    hall.Close(10, now);
    Login(10), SendRequest(10, ReenterRoom{"room", place.actorNumber, place.secret, place.lastEvent});
    ASSERT_EQ(Count(10, MessageId::RoomReentered), 1);
    SendRoomMessage(10, much);
    EXPECT_TRUE(closed.contains(10));
}

TEST_F(RoomLimitsTest, MessagesExpire) {
    Gather();
    const Call hit{OwnerView, false, "Hit", Encode(List())};
    SendRoomMessage(Other, hit, std::uint32_t(now));
    EXPECT_EQ(Count(Watcher, MessageId::Call), 1);
    SendRoomMessage(Other, hit, std::uint32_t(now - 1));
    EXPECT_EQ(Count(Watcher, MessageId::Call), 1);
}

}  // namespace
