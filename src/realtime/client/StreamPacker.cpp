#include "realtime/client/StreamPacker.h"

#include "engine/runtime/Error.h"

namespace Realtime {

using namespace Wire;

Engine::Bytes StreamPacker::Pack(Engine::Bytes message, std::uint64_t now) const {
    if (MessageId(message[0]) != MessageId::Stream || _samples.Views().empty()) return message;
    Reader reader(Engine::ByteView(message).subspan(1));
    StreamHeader header;
    reader(header);
    const Samples::Item item = _samples.Pack(header.view, reader.TakeRest(), now);
    Writer writer(item.values.size() + 16);
    writer(PackedStream::Id, PackedStream{0, header.view, header.sequence, header.group, item.sample});
    writer.WriteRaw(item.values);
    return writer.Take();
}

void StreamPacker::Unpack(Engine::ByteView message, std::uint64_t now,
                          const std::function<void(Engine::Bytes)>& receive) {
    if (message.empty()) return;
    Reader reader(message);
    MessageId id;
    reader(id);
    if (id == MessageId::RoomLeft) _samples.Clear();
    try {
        if (id == PackedStream::Id) {
            std::uint32_t time;
            reader(time);
            UnpackItem(time, reader, receive);
        } else if (id == StreamBundle::Id) {
            StreamBundle bundle;
            reader(bundle);
            for (StreamBundle::Item item; !reader.AtEnd();) {
                reader(item);
                Reader rest(item.rest);
                UnpackItem(bundle.time + item.delay, rest, receive);
            }
        } else if (id == StreamSamples::Id) {
            const auto update = ReadMessage<StreamSamples>(reader);
            if (update.replacesAll) _samples.Clear();
            for (const StreamSamples::Sample& sample : update.samples) {
                Engine::Bytes values;
                if (Read(sample.view, sample.sample, sample.values, values))
                    _samples.Add(sample.view, sample.number, std::move(values), now);
            }
        } else {
            receive({message.begin(), message.end()});
        }
    } catch (const Engine::OutOfRangeError&) {
        // Our server never sends this. Treat it like a lost message.
    }
}

void StreamPacker::UnpackItem(std::uint32_t time, Reader& reader,
                              const std::function<void(Engine::Bytes)>& receive) const {
    PackedStream item;
    const Engine::ByteView rest = reader.TakeRest();
    Writer writer(rest.size() + sizeof(time));
    writer(time);
    writer.WriteRaw(rest);
    const Engine::Bytes whole = writer.Take();
    Reader itemReader(whole);
    itemReader(item);
    Engine::Bytes values;
    if (Read(item.view, item.sample, itemReader.TakeRest(), values)) receive(PlainStream(item, values));
}

bool StreamPacker::Read(std::int32_t view, std::uint8_t sample, Engine::ByteView packed,
                        Engine::Bytes& values) const {
    try {
        return _samples.Unpack(view, sample, packed, values);
    } catch (const Engine::OutOfRangeError&) {
        return false;
    }
}

}  // namespace Realtime
