#pragma once

#include <chrono>
#include <ctime>
#include <memory>
#include <optional>
#include <string>

#include "engine/runtime/Task.h"

namespace Engine {

/// Thrown when a connection cannot be opened, is lost or is not open.
class WebSocketError : public ErrorKind<WebSocketError> {
    using ErrorKind::ErrorKind;
};
/// Thrown when the server cannot prove that it is the requested host.
class CertificateError : public ErrorKind<CertificateError, WebSocketError> {
    using ErrorKind::ErrorKind;
};
/// Thrown when the server's certificate is not valid at this time. Usually it is the device's clock that is
/// wrong.
class CertificateDateError : public ErrorKind<CertificateDateError, CertificateError> {
    using ErrorKind::ErrorKind;
};

/// A connection to a websocket service. All network work, including answering pings, is done on a separate
/// thread, so the connection stays alive while the game loads or blocks.
class WebSocketClient {
  public:
    enum class State { Unconnected, Opening, Open, Closed };

    /// Times after which the connection fails.
    struct Limits {
        std::chrono::milliseconds opening{10'000};
        /// The longest time without any frame or ping from the other side.
        std::chrono::milliseconds silence{20'000};
    };

    WebSocketClient() = default;
    explicit WebSocketClient(Limits limits) : _limits(limits) {}
    /// Drops the connection without closing it properly. Tasks that are still opening, sending or receiving
    /// end with an error.
    ~WebSocketClient() { Abort(); }
    WebSocketClient(const WebSocketClient&) = delete;
    WebSocketClient& operator=(const WebSocketClient&) = delete;

    State GetState() const;
    bool IsOpen() const { return GetState() == State::Open; }
    /// Returns the time at the host when the connection was opened, in seconds since 1970. Returns nullopt if
    /// the connection is not open, or if the host did not send the time.
    std::optional<std::time_t> HostTime() const;

    /// Connects to "ws://host:port/path", or to "wss://…", which requires a certificate of the host that this
    /// machine trusts. Each object can open only one connection.
    Task<> OpenAsync(std::string address);

    /// Sends one text frame. Frames are sent in the order of the calls.
    Task<> SendAsync(std::string text);

    struct Received {
        std::string text;
        bool endsFrame = false;
        bool isClose = false;  // either side has closed; nothing follows
    };
    /// Receives the next frame, or its next piece if it is longer than `maxBytes`. One call at a time.
    Task<Received> ReceiveAsync(std::size_t maxBytes = 128'000);

    /// Sends everything that is pending, then closes the connection, which takes at most 5 s.
    Task<> CloseAsync(int status = 1000, std::string description = {});
    /// Drops the connection without closing it properly.
    void Abort();

    class Connection;

  private:
    Limits _limits;
    std::shared_ptr<Connection> _connection;
};

}  // namespace Engine
