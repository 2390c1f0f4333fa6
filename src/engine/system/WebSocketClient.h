#pragma once

#include <chrono>
#include <ctime>
#include <memory>
#include <optional>
#include <string>

#include "engine/runtime/Task.h"

namespace Engine {

/// A connection that could not be opened or that was lost.
class WebSocketError : public ErrorKind<WebSocketError> {
    using ErrorKind::ErrorKind;
};
/// Whoever answers at the address cannot prove that he is that host.
class CertificateError : public ErrorKind<CertificateError, WebSocketError> {
    using ErrorKind::ErrorKind;
};
/// His certificate is not valid at this time: more often than not it is the device's clock that is wrong.
class CertificateDateError : public ErrorKind<CertificateDateError, CertificateError> {
    using ErrorKind::ErrorKind;
};

/// One connection to a websocket service. All network work, answering pings included, is done on a thread of
/// its own, so the connection lives on while the game loads or blocks.
class WebSocketClient {
  public:
    enum class State { Unconnected, Opening, Open, Closed };

    /// What ends the connection with an error.
    struct Limits {
        std::chrono::milliseconds opening{10'000};
        /// Without any frame or ping from the other side.
        std::chrono::milliseconds silence{20'000};
    };

    WebSocketClient() = default;
    explicit WebSocketClient(Limits limits) : _limits(limits) {}
    /// Drops the connection without a word; whoever still waits gets an error.
    ~WebSocketClient() { Abort(); }
    WebSocketClient(const WebSocketClient&) = delete;
    WebSocketClient& operator=(const WebSocketClient&) = delete;

    State GetState() const;
    bool IsOpen() const { return GetState() == State::Open; }
    /// What time it was at the host when the connection was opened, in seconds since 1970. None before, and
    /// when the host has not said so.
    std::optional<std::time_t> HostTime() const;

    /// "ws://host:port/path", or "wss://…", which checks that the host has a certificate that this machine
    /// trusts. An object opens one connection in its life.
    Task<> OpenAsync(std::string address);

    /// One text frame. Frames go out in the order of the calls.
    Task<> SendAsync(std::string text);

    struct Received {
        std::string text;
        bool endsFrame = false;
        bool isClose = false;  // the other side has closed; nothing follows
    };
    /// The next frame, or its next piece when it is longer than `mostBytes`. One call at a time.
    Task<Received> ReceiveAsync(std::size_t mostBytes = 128'000);

    /// Says goodbye after what is being sent, and ends within 5 s.
    Task<> CloseAsync(int status = 1000, std::string description = {});
    /// Drops the connection.
    void Abort();

    class Connection;

  private:
    Limits _limits;
    std::shared_ptr<Connection> _connection;
};

}  // namespace Engine
