#include <gtest/gtest.h>

#include "TestPlayer.h"
#include "realtime/client/StreamPacker.h"
#include "realtime/codec/DeltaPacking.h"
#include "realtime/server/HeldItems.h"
#include "realtime/server/Sampler.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

/// Returns something like a player's snapshot: much that stays the same, and a varying number of values that
/// change a little.
Engine::Bytes Snapshot(std::int32_t number) {
    Writer writer;
    const auto time = float(number) / 15;
    writer(time, std::string(80, 'w'), 20 + std::sin(time), 3.5f, -11 + std::cos(time), std::uint8_t(7));
    writer(std::string(40, 'a'), std::uint8_t(4 + number % 2));
    for (int step = 0; step < 4 + number % 2; ++step)
        writer(time + float(step) / 60, 100 + 30 * std::sin(time + float(step) / 60));
    writer(std::string(40, 'z'));
    return writer.Take();
}

TEST(DeltaPacking, UnpackingRestoresTheBytesAndOnlyDifferencesAreSent) {
    const struct {
        const char* what;
        Engine::Bytes known, bytes;
        size_t most;  // the maximum packed size
    } rows[] = {
        {"nothing", {}, {}, 1},
        {"nothing known", {}, Snapshot(5), 200},
        {"the same", Snapshot(5), Snapshot(5), 5},
        {"the next one", Snapshot(5), Snapshot(6), 60},
        {"one from a second later", Snapshot(5), Snapshot(20), 70},
        {"a single byte", Snapshot(5), {1}, 3},
        {"something else", Snapshot(5), Engine::Bytes(3000, 9), 3000},
    };
    for (const auto& [what, known, bytes, most] : rows) {
        SCOPED_TRACE(what);
        const Engine::Bytes packed = PackDelta(known, bytes);
        EXPECT_LE(packed.size(), most);
        EXPECT_EQ(UnpackDelta(known, packed, bytes.size()), bytes);
        if (!bytes.empty())
            EXPECT_THROW(UnpackDelta(known, packed, bytes.size() - 1), Engine::OutOfRangeError);
    }
}

/// The result of a match over a bad network, in which one player joins later and one reconnects.
struct Result {
    size_t items = 0;        // number of items read
    size_t bytesOfItem = 0;  // average size as sent by the server
};
Result PlayOverABadNetwork(bool packsStreams) {
    Simulation simulation({.delay = 80, .jitter = 60, .loss = 0.1});
    simulation.packsStreams = packsStreams;
    TestPlayer ann(simulation, "ann"), ben(simulation, "ben"), cid(simulation, "cid");
    Gather(simulation, {&ann, &ben});
    TestPlayer::Object* const body = ann.Make("Ct_city");
    body->SetStreaming(true);
    body->draw = Snapshot;
    Play(simulation, {&ann, &ben}, 20'000);
    Gather(simulation, {&cid});
    Play(simulation, {&ann, &ben, &cid}, 5000);
    ben.line->Unplug();
    Play(simulation, {&ann, &ben, &cid}, 15'000);
    ben.line->Plug();
    EXPECT_TRUE(ben->ReconnectAndRejoin());
    PlayUntil(simulation, {&ann, &ben, &cid}, [&] { return ben->InRoom(); });

    Result result;
    const std::int32_t returned = body->written;
    simulation.unreliableBytes = 0;
    Play(simulation, {&ann, &ben, &cid}, 20'000);
    result.bytesOfItem = simulation.unreliableBytes / 2 / size_t(body->written - returned);
    for (TestPlayer* const player : {&ben, &cid}) {
        const TestPlayer::Object& seen = *player->Find(body->ViewId());
        result.items += seen.items.size();
        EXPECT_TRUE(std::ranges::is_sorted(seen.items));
        EXPECT_GT(seen.items.back(), body->written - 15);
        for (size_t i = 0; i < seen.items.size(); ++i) EXPECT_EQ(seen.drawn[i], Snapshot(seen.items[i]));
    }
    return result;
}

// There is a new sample every second. Players who miss items, join later or reconnect must still have the
// right one.
TEST(Streams, ArriveJustAsOftenWhenPacked) {
    const Result plain = PlayOverABadNetwork(false), packed = PlayOverABadNetwork(true);
    EXPECT_GT(packed.items, plain.items * 95 / 100);
    EXPECT_LT(packed.bytesOfItem, plain.bytesOfItem / 2);
}

TEST(Streams, AreBundledWithoutLongDelays) {
    const auto item = [](std::uint32_t time, size_t size) {
        Writer writer;
        writer(Wire::PackedStream::Id, Wire::PackedStream{.time = time, .view = 1001});
        writer.WriteRaw(Engine::Bytes(size));
        return writer.Take();
    };
    HeldItems held(3, 15);
    held.Add(1, item(100, 400), 100);
    held.Add(2, item(100, 400), 100);
    held.Add(1, item(110, 400), 110);
    held.Add(1, item(114, 400), 114);  // too much for one datagram
    held.Forget(2);
    HeldItems::Bundle bundle;
    EXPECT_EQ(held.NextDue(200), 115u);
    EXPECT_FALSE(held.TakeDue(114, bundle));

    ASSERT_TRUE(held.TakeDue(115, bundle));
    EXPECT_EQ(bundle.receiver, 1u);
    Reader reader(Engine::ByteView(bundle.message).subspan(1));
    Wire::StreamBundle header;
    Wire::StreamBundle::Item first, second;
    reader(header, first, second);
    reader.ExpectEnd();
    EXPECT_EQ(header.time + first.delay, 100u);
    EXPECT_EQ(header.time + second.delay, 110u);

    ASSERT_TRUE(held.TakeDue(130, bundle));
    EXPECT_TRUE(bundle.message.empty()) << "the bundle of a disconnected client was kept";
    ASSERT_TRUE(held.TakeDue(130, bundle));
    EXPECT_GT(bundle.message.size(), 400u);
    EXPECT_FALSE(held.TakeDue(1000, bundle));

    // The machine stands still before the first item is sent.
    held.Add(1, item(1000, 10), 1000);
    held.Add(1, item(1300, 10), 1300);
    for (const std::uint32_t time : {1000u, 1300u}) {
        ASSERT_TRUE(held.TakeDue(1400, bundle));
        Reader late(Engine::ByteView(bundle.message).subspan(1));
        late(header, first);
        late.ExpectEnd();
        EXPECT_EQ(header.time + first.delay, time);
    }
}

// Players get a new view with each life.
TEST(Streams, SamplesOfRemovedViewsAreForgotten) {
    const Engine::Bytes values = Encode(List{1});
    Sampler sampler;
    Samples known;
    std::uint64_t now = 0;
    for (std::int32_t view = 1001; view < 5000; ++view) {
        sampler.HandleItem({.view = view}, values, now);
        const auto update = sampler.TakeNewSamples(now += 100);
        ASSERT_TRUE(update);
        if (update->replacesAll) known.Clear();
        for (const auto& sample : update->samples) known.Add(sample.view, sample.number, sample.values, now);
        EXPECT_TRUE(known.Views().contains(view));
        sampler.Forget(view);
    }
    EXPECT_LE(known.Views().size(), 1001u);
}

// A modified client may pack nonsense, and the other players' items are in the same message.
TEST(Streams, InvalidItemsOfOnePlayerDoNotAffectOthers) {
    constexpr std::int32_t liar = 1001, honest = 2001;
    const Engine::Bytes nonsense{0};
    EXPECT_THROW(UnpackDelta(Snapshot(1), nonsense, 100), Engine::OutOfRangeError);
    StreamPacker packer;
    std::vector<Engine::Bytes> heard;
    const auto hear = [&](const Engine::Bytes& message) {
        packer.Unpack(message, 0, [&](const Engine::Bytes& plain) {
            Reader reader(plain);
            Wire::MessageId id;
            Wire::StreamHeader header;
            reader(id, header);
            const Engine::ByteView values = reader.TakeRest();
            heard.emplace_back(values.begin(), values.end());
        });
    };
    const auto learn = [&](const std::vector<Wire::StreamSamples::Sample>& samples) {
        hear(Wire::Encode(Wire::StreamSamples{.samples = samples}));
    };
    learn({{liar, 1, 0, Snapshot(1)}, {honest, 1, 0, Snapshot(1)}});
    learn({{liar, 2, 1, nonsense}, {honest, 2, 1, PackDelta(Snapshot(1), Snapshot(2))}});

    HeldItems held(2, 15);
    const auto send = [&](std::int32_t view, std::uint8_t sample, const Engine::Bytes& packed) {
        Writer writer;
        writer(Wire::PackedStream::Id, Wire::PackedStream{.view = view, .sample = sample});
        writer.WriteRaw(packed);
        held.Add(1, writer.Take(), 0);
    };
    send(liar, 1, nonsense);
    send(honest, 2, PackDelta(Snapshot(2), Snapshot(3)));
    HeldItems::Bundle bundle;
    ASSERT_TRUE(held.TakeDue(15, bundle));
    hear(bundle.message);
    EXPECT_EQ(heard, std::vector<Engine::Bytes>{Snapshot(3)});
}

}  // namespace
