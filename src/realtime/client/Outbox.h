#pragma once

#include <deque>

#include "engine/runtime/RateLimit.h"
#include "realtime/client/Link.h"
#include "realtime/codec/Messages.h"

namespace Realtime {

/// The room messages that the server has not confirmed yet, in order. After a lost connection they are sent
/// again, and the server ignores those that it has already handled.
class Outbox {
  public:
    /// For a place in a room that was taken at `now`, on the link's clock.
    explicit Outbox(std::uint64_t now)
        : _bytes(MaxByteRate * ClientShare, MaxByteBurst * ClientShare, FirstBytes * ClientShare, now) {}

    /// Adds a message. `expiresAt` is a server time; a message that has one is dropped if the connection is
    /// lost.
    template <class Message>
    void Add(const Message& message, std::uint32_t expiresAt = 0) {
        const std::uint32_t number = ++_lastNumber;
        std::int32_t view = 0;
        if constexpr (requires { message.view; }) view = message.view;
        const Wire::MessageHeader header{number, expiresAt};
        _messages.push_back({number, Wire::Encode(header, message), expiresAt != 0, view});
    }

    /// Sends what has not been sent over this connection, as far as the limits allow: the server kicks
    /// clients that send too much at once. The rest follows with later calls.
    void Flush(Link& link) {
        for (; _sent < _messages.size(); ++_sent) {
            const Engine::Bytes& bytes = _messages[_sent].bytes;
            const auto size = double(bytes.size());
            if (!_bytes.Has(link.Now(), size) || !_rate.Take(link.Now())) return;
            _bytes.Take(link.Now(), size);
            link.Send(bytes, Channel::Ordered);
        }
    }

    /// Removes the messages up to this number: the server has handled them.
    void Confirm(std::uint32_t number) {
        for (; !_messages.empty() && _messages.front().number <= number; _messages.pop_front()) {
            if (_sent > 0) --_sent;
        }
    }

    void LoseConnection() {
        _sent = 0;
        std::erase_if(_messages, [](const Waiting& message) { return message.expires; });
    }

    /// Removes the messages about an object, before they are sent over a new connection.
    void DropView(std::int32_t view) {
        std::erase_if(_messages, [&](const Waiting& message) { return message.view == view; });
    }

    size_t Count() const { return _messages.size(); }

  private:
    struct Waiting {
        std::uint32_t number;
        Engine::Bytes bytes;
        bool expires;
        std::int32_t view;  // the view that the message is about; 0 for none
    };
    std::deque<Waiting> _messages;
    size_t _sent = 0;
    std::uint32_t _lastNumber = 0;
    Engine::RateLimit _rate{MaxMessageRate * ClientShare, MaxMessageBurst* ClientShare};
    Engine::RateLimit _bytes;
};

}  // namespace Realtime
