#pragma once

#include "realtime/codec/Messages.h"

/// The format of streams between the server and clients that can pack them. The client's link turns them back
/// into plain `Stream` messages. Rooms relay them as they are, but send plain ones to clients that cannot
/// pack.
namespace Realtime::Wire {

/// Sent by a client when it connects, to say that it accepts packed and bundled streams and wants to receive
/// samples. A client that does not send it gets plain streams.
inline constexpr std::uint32_t PacksStreams = 1;

/// A stream item. The values follow until the end of the message.
struct PackedStream {
    static constexpr MessageId Id = MessageId::PackedStream;
    std::uint32_t time = 0;  // as in StreamHeader
    std::int32_t view = 0;
    std::uint32_t sequence = 0;
    std::uint8_t group = 0;
    std::uint8_t sample = 0;  // with which the values are packed; 0 if they are plain
    static void Exchange(auto& codec, auto& m) {
        std::int32_t order = std::int32_t(m.sequence);  // takes fewer bytes
        codec(m.time, m.view, order, m.group, m.sample);
        if constexpr (!std::is_const_v<std::remove_reference_t<decltype(m)>>)
            m.sequence = std::uint32_t(order);
    }
};

/// Returns the plain message for an item whose values have been unpacked.
inline Engine::Bytes PlainStream(const PackedStream& item, Engine::ByteView values) {
    Writer writer(values.size() + 16);
    writer(StreamHeader::Id, StreamHeader{item.time, item.view, item.sequence, item.group});
    writer.WriteRaw(values);
    return writer.Take();
}

/// Precedes the items of a bundle, which follow until the end of the message. Only sent by the server.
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

/// Samples that everybody knows from now on, packed like stream items. Only sent by the server, in order.
struct StreamSamples {
    static constexpr MessageId Id = MessageId::StreamSamples;
    struct Sample {
        std::int32_t view = 0;
        std::uint8_t number = 0, sample = 0;
        Engine::Bytes values{};
        static void Exchange(auto& codec, auto& m) { codec(m.view, m.number, m.sample, m.values); }
    };
    bool replacesAll = false;  // true after entering or reentering a room, and from time to time
    std::vector<Sample> samples{};
    static void Exchange(auto& codec, auto& m) { codec(m.replacesAll, m.samples); }
};

}  // namespace Realtime::Wire
