#include "realtime/server/HeldItems.h"

#include <cstring>

#include "realtime/codec/StreamMessages.h"

namespace Realtime {

using namespace Wire;

namespace {

/// In bytes; fits into one datagram on all usual networks.
constexpr size_t LongestBundle = 1150;
/// An item's delay takes one byte. Only a machine that has stood still holds a bundle for longer.
constexpr std::uint32_t LongestDelay = 255;
constexpr size_t HeaderSize = sizeof(MessageId) + sizeof(std::uint32_t);  // including the time

std::uint32_t TimeOf(Engine::ByteView message) {
    std::uint32_t time;
    std::memcpy(&time, &message[sizeof(MessageId)], sizeof(time));
    return time;
}

}  // namespace

void HeldItems::Add(ConnectionId receiver, Engine::ByteView item, Milliseconds now) {
    const Engine::ByteView rest = item.subspan(HeaderSize);
    std::uint64_t& open = _open[receiver];
    const auto takesOneMore = [&](const Engine::Bytes& message) {
        return message.size() + rest.size() <= LongestBundle &&
               TimeOf(item) - TimeOf(message) <= LongestDelay;
    };
    if (open <= _taken || !takesOneMore(_bundles[open - _taken - 1].message)) {
        open = _taken + _bundles.size() + 1;
        Writer writer(LongestBundle);
        writer(StreamBundle::Id, StreamBundle{TimeOf(item)});
        _bundles.push_back({receiver, now + _longestHold, writer.Take()});
    }
    Engine::Bytes& message = _bundles[open - _taken - 1].message;
    message.push_back(std::uint8_t(TimeOf(item) - TimeOf(message)));
    for (size_t size = rest.size();; size >>= 7) {
        message.push_back(std::uint8_t(size >= 0x80 ? size | 0x80 : size));
        if (size < 0x80) break;
    }
    message.insert(message.end(), rest.begin(), rest.end());
}

void HeldItems::Forget(ConnectionId receiver) {
    for (Bundle& bundle : _bundles) {
        if (bundle.receiver == receiver) bundle.message.clear();
    }
    _open[receiver] = 0;
}

bool HeldItems::TakeDue(Milliseconds now, Bundle& bundle) {
    if (_bundles.empty() || _bundles.front().due > now) return false;
    bundle = std::move(_bundles.front());
    _bundles.pop_front();
    ++_taken;
    return true;
}

}  // namespace Realtime
