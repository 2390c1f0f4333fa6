#include <deque>

#include "DamagedMessage.h"
#include "engine/runtime/Journal.h"
#include "realtime/Client.h"
#include "realtime/client/StreamPacker.h"
#include "realtime/codec/DeltaPacking.h"
#include "realtime/codec/Messages.h"
#include "realtime/server/Hall.h"
#include "realtime/server/HeldItems.h"

/// Sends damaged and hostile messages to the codec, the server and the client layer.
///
///     build/check/tests/rooms-fuzz -max_total_time=600

using namespace Realtime;
using namespace Realtime::Wire;

namespace {

const Engine::Bytes list = Encode(List{1, "two", 3.0f, Engine::Bytes{4, 5}, List{6}, Texts{"7"}, Ints{8}});
const Engine::Bytes table =
    Encode(Table{{"a", 1}, {2, nullptr}, {std::uint8_t(3), MakeTable({{"b", true}})}});

/// A similar list, packed relative to `list`: what a stream sends when `list` is its sample.
const Engine::Bytes packedList =
    PackDelta(list, Encode(List{2, "two", 3.1f, Engine::Bytes{4, 5, 9}, List{6}, Texts{"7"}, Ints{8}}));

Engine::Bytes PackedItem(std::uint8_t sample, const Engine::Bytes& values) {
    Writer writer;
    writer(PackedStream::Id, PackedStream{.view = 2001, .sequence = sample + 1u, .sample = sample});
    writer.WriteRaw(values);
    return writer.Take();
}

/// Returns the messages that clients send. Their numbers are filled in later.
std::vector<Engine::Bytes> ClientMessages() {
    const MessageHeader header;
    return {Encode(Login{.gameVersion = "1"}),
            Encode(EnterLobby()),
            Encode(EnterRoom{.way = EnterRoom::Way::JoinOrCreate, .name = "room", .properties = table}),
            Encode(EnterRandomRoom{.expectedProperties = table, .filter = "mode = 'x' AND state <= 19"}),
            [] {
                Writer creation;
                creation(EnterRoom{.way = EnterRoom::Way::Create, .name = "new", .properties = table});
                return Encode(EnterRandomRoom{.expectedProperties = table, .fallback = creation.Take()});
            }(),
            Encode(ReenterRoom{"room", 1, 0, 0}),
            Encode(LeaveRoom()),
            Encode(KeepAlive()),
            Encode(header, Properties{0, table}),
            Encode(header, Properties{2, table}),
            Encode(header, NickName{"name"}),
            Encode(header, ExpectedUsers()),
            Encode(header, Instantiation{.view = 1, .name = "x", .data = list}),
            Encode(header, Instantiation{.view = 2001, .name = "x", .data = list}),
            Encode(header, Destruction{1}),
            Encode(header, Call{1, true, "method", list}),
            Encode(header, Visibility{false}),
            Encode(header, ClosePlayer{2}),
            Encode(header, CallsRemoval{1}),
            Encode(header, Groups{{1}, {2}}),
            [] {
                Writer writer;
                writer(MessageId::Stream, StreamHeader{.view = 2001, .sequence = 1});
                writer.WriteRaw(list);
                return writer.Take();
            }(),
            PackedItem(0, list),
            PackedItem(1, packedList)};
}

/// Returns messages that servers send to the player with actor number 1.
std::vector<Engine::Bytes> ServerMessages() {
    EventHeader header{.number = 1, .time = 5, .sender = 2};
    const PlayerRecord first{1, "one", "One", false, table}, second{2, "two", "Two", false, table};
    const Engine::Bytes instantiation =
        Encode(header, Instantiation{.view = 2001, .name = "x", .data = list});
    RoomEntered entered;
    entered.name = "room";
    entered.properties = table;
    entered.actorNumber = entered.master = 1;
    entered.players = {second, first};
    entered.cache = {instantiation};
    std::vector<Engine::Bytes> messages = {Encode(LoggedIn{"one", 0, 0, 1}),
                                           Encode(entered),
                                           Encode(RoomReentered{0, true, 1, {instantiation}}),
                                           Encode(LobbyEntered()),
                                           Encode(RoomLeft()),
                                           Encode(RequestFailed{-2, "text"}),
                                           Encode(Status()),
                                           instantiation,
                                           Encode(header, Properties{2, table}),
                                           Encode(header, NickName{"name"}),
                                           Encode(header, ExpectedUsers{{"user"}}),
                                           Encode(header, Destruction{2001}),
                                           Encode(header, Call{2001, false, "method", list}),
                                           Encode(header, PlayerEntered{{1, 2}, second}),
                                           Encode(header, PlayerLeft{{1, 1}, 2}),
                                           Encode(header, PlayerAway{{2, 1}, 1}),
                                           Encode(header, PlayerBack{{2, 2}, 1})};
    Writer writer;
    writer(MessageId::Stream, StreamHeader{.view = 2001, .sequence = 1});
    writer.WriteRaw(list);
    messages.push_back(writer.Take());
    messages.push_back(PackedItem(0, list));
    messages.push_back(PackedItem(1, packedList));
    messages.push_back(Encode(StreamSamples{true, {{2001, 1, 0, list}}}));
    messages.push_back(Encode(StreamSamples{false, {{2001, 2, 1, packedList}}}));
    HeldItems held(1, 0);
    held.Add(0, PackedItem(0, list), 0);
    held.Add(0, PackedItem(1, packedList), 0);
    HeldItems::Bundle bundle;
    held.TakeDue(0, bundle);
    messages.push_back(bundle.message);
    return messages;
}

/// Checks that decoded values survive another round trip, and that CheckList agrees with DecodeList.
void TryCodec(FuzzedDataProvider& data) {
    const Engine::Bytes bytes = data.ConsumeRemainingBytes<std::uint8_t>();
    bool isSound = true;
    try {
        CheckList(bytes);
    } catch (const Engine::OutOfRangeError&) {
        isSound = false;
    }
    try {
        const List values = DecodeList(bytes, nullptr);
        const Engine::Bytes again = Encode(values);
        if (!isSound || Encode(DecodeList(again, nullptr)) != again) __builtin_trap();
    } catch (const Engine::OutOfRangeError&) {
        if (isSound) __builtin_trap();
    }
}

/// Checks that unpacking restores the packed bytes, and that no input unpacks to more than the limit.
void TryDeltaPacking(FuzzedDataProvider& data) {
    const auto known = data.ConsumeBytes<std::uint8_t>(data.ConsumeIntegralInRange<size_t>(0, 600));
    const Engine::Bytes rest = data.ConsumeRemainingBytes<std::uint8_t>();
    if (UnpackDelta(known, PackDelta(known, rest), rest.size()) != rest) __builtin_trap();
    try {
        if (UnpackDelta(known, rest, 100).size() > 100) __builtin_trap();
    } catch (const Engine::OutOfRangeError&) {
    }
}

struct Silence : Outlet {
    void Send(std::span<const ConnectionId>, Engine::ByteView, Channel) override {}
    void Close(ConnectionId, DisconnectCause) override {}
};

void TryServer(FuzzedDataProvider& data) {
    static const std::vector<Engine::Bytes> messages = ClientMessages();
    Silence silence;
    Hall hall({}, silence);
    Milliseconds now = 0;
    for (const ConnectionId client : {1, 2, 3}) {
        hall.Open(client, "home", now, client != 2);
        hall.Receive(client, messages[0], Channel::Ordered, now);
        if (client < 3) hall.Receive(client, messages[2], Channel::Ordered, now);
    }
    for (std::uint32_t number = 1; data.remaining_bytes() > 0; ++number) {
        const auto client = data.ConsumeIntegralInRange<ConnectionId>(1, 3);
        Engine::Bytes message = DamagedMessage(messages, data);
        if (message.size() > 5 && message[0] >= std::uint8_t(MessageId::Properties)) {
            std::memcpy(&message[1], &number, sizeof(number));
        }
        const bool isUnreliable = !message.empty() && message[0] >= std::uint8_t(MessageId::KeepAlive) &&
                                  message[0] <= std::uint8_t(PackedStream::Id);
        hall.Receive(client, message, isUnreliable ? Channel::Unreliable : Channel::Ordered, now);
        if (data.ConsumeIntegralInRange(0, 15) == 0) hall.Close(client, now);
        if (data.ConsumeIntegralInRange(0, 15) == 0) hall.Open(client, "home", now);
        now += 100;
        hall.Tick(now);
    }
}

struct Script : Link {
    explicit Script(FuzzedDataProvider& given) : data(given) {}
    void Open(const std::string&, std::uint16_t) override { events.push_back({LinkEvent::Kind::Opened}); }
    void Send(Engine::Bytes, Channel) override {}
    void Close() override {}
    void Abort() override {}
    bool Poll(LinkEvent& event) override {
        if (events.empty()) return false;
        event = std::move(events.front());
        events.pop_front();
        return true;
    }
    std::uint64_t Now() const override { return now; }

    FuzzedDataProvider& data;
    std::deque<LinkEvent> events;
    std::uint64_t now = 0;
};

struct Pool : ObjectPool {
    struct Object : View {};
    std::deque<Object> objects;
    View* Instantiate(const std::string&, const Engine::Vector3&, const Engine::Quaternion&) override {
        return &objects.emplace_back();
    }
    void Destroy(View&) override {}
};

void TryClient(FuzzedDataProvider& data) {
    static const std::vector<Engine::Bytes> messages = ServerMessages();
    auto link = std::make_unique<Script>(data);
    Script& script = *link;
    StreamPacker packer;
    const auto say = [&](const Engine::Bytes& message) {
        packer.Unpack(message, script.now, [&](Engine::Bytes plain) {
            script.events.push_back(
                {LinkEvent::Kind::Received, std::move(plain), Channel::Ordered, script.now});
        });
    };
    Pool pool;
    Client client(std::move(link));
    client.SetObjectPool(&pool);
    client.ConnectUsingSettings("1");
    say(messages[0]);
    say(messages[1]);
    client.Update();
    while (data.remaining_bytes() > 0) {
        say(DamagedMessage(messages, data));
        const int event = data.ConsumeIntegralInRange(0, 31);
        if (event == 0) script.events.push_back({LinkEvent::Kind::Closed});
        if (event == 1) client.ReconnectAndRejoin();
        if (event == 2) client.SetMessageQueueRunning(!client.IsMessageQueueRunning());
        if (event == 3) client.Instantiate("x", {}, {});
        if (event == 4) client.SetPlayerProperties(client.LocalPlayer(), {{"a", 1}});
        script.now += 50;
        client.Update();
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, size_t size) {
    Engine::Journal::SetEnabled(false);
    Engine::Journal::TakeErrors();
    FuzzedDataProvider data(bytes, size);
    switch (data.ConsumeIntegralInRange(0, 3)) {
        case 0:
            TryCodec(data);
            break;
        case 1:
            TryServer(data);
            break;
        case 2:
            TryDeltaPacking(data);
            break;
        default:
            TryClient(data);
            break;
    }
    return 0;
}
