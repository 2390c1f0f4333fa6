#pragma once

#include "realtime/codec/Messages.h"

/// How streams travel between a client that can pack them and the server. The client layer turns them into
/// plain `Stream` messages again; the rooms pass them on as they are, but plain to clients that cannot pack.
namespace Realtime::Wire {

/// What a client tells when it connects: it takes streams packed and in bundles, and wants to hear of
/// samples. One that says nothing gets plain ones.
inline constexpr std::uint32_t PacksStreams = 1;

/// A stream item; the values follow up to the end of the message.
struct PackedStream {
    static constexpr MessageId Id = MessageId::PackedStream;
    std::uint32_t time = 0;  // as in StreamHeader
    std::int32_t view = 0;
    std::uint32_t sequence = 0;
    std::uint8_t group = 0;
    std::uint8_t sample = 0;  // by which the values are packed; 0: they stand as they are
    static void Exchange(auto& codec, auto& m) {
        std::int32_t order = std::int32_t(m.sequence);  // shorter
        codec(m.time, m.view, order, m.group, m.sample);
        if constexpr (!std::is_const_v<std::remove_reference_t<decltype(m)>>)
            m.sequence = std::uint32_t(order);
    }
};

/// The plain message for an item whose values are unpacked.
inline Engine::Bytes PlainStream(const PackedStream& item, Engine::ByteView values) {
    Writer writer(values.size() + 16);
    writer(StreamHeader::Id, StreamHeader{item.time, item.view, item.sequence, item.group});
    writer.WriteRaw(values);
    return writer.Take();
}

/// Several of them for one receiver, up to the end of the message. From the server only.
struct StreamBundle {
    static constexpr MessageId Id = MessageId::StreamBundle;
    struct Item {
        std::uint8_t delay = 0;  // since the bundle's time, in ms
        Engine::Bytes rest{};    // a PackedStream without its id and time
        static void Exchange(auto& codec, auto& m) { codec(m.delay, m.rest); }
    };
    std::uint32_t time = 0;
    static void Exchange(auto& codec, auto& m) { codec(m.time); }
};

/// What all know from now on; packed like a stream's item. From the server only, in order.
struct StreamSamples {
    static constexpr MessageId Id = MessageId::StreamSamples;
    struct Sample {
        std::int32_t view = 0;
        std::uint8_t number = 0, sample = 0;
        Engine::Bytes values{};
        static void Exchange(auto& codec, auto& m) { codec(m.view, m.number, m.sample, m.values); }
    };
    bool isAll = false;  // forget all others: this is another room, or the same one after a while
    std::vector<Sample> samples{};
    static void Exchange(auto& codec, auto& m) { codec(m.isAll, m.samples); }
};

}  // namespace Realtime::Wire
