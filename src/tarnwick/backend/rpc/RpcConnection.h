#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/runtime/Cancellation.h"
#include "engine/runtime/Event.h"
#include "tarnwick/backend/rpc/RpcEventListener.h"
#include "tarnwick/backend/rpc/RpcException.h"

namespace Vornhelm::RpcSupport {

namespace Protobuf {
class RpcRequest;
class RpcResponse;
}  // namespace Protobuf

enum class RpcConnectionState : std::int32_t { Connected, ConnectionFailed, Disconnected };

/// The game's connection to the backend: one TCP socket that carries remote calls, their answers, and events.
///
/// Four threads serve an open connection: one writes, one reads, one delivers events, and one watches the
/// others and fails the connection if one of them has ended or the server has fallen silent. Callers block
/// until their answer has arrived or the call fails. Nothing reconnects by itself.
///
/// Every operation can be called from any thread, with one exception: a handler of a server event must not
/// connect or disconnect, because a closing connection waits for it.
class RpcConnection : public std::enable_shared_from_this<RpcConnection> {
  public:
    using milliseconds = std::chrono::milliseconds;
    using StateChangedHandler = Engine::Action<>;

    /// The longest time that a waiting call, or any thread but the reader, sleeps before it checks the state
    /// again.
    static constexpr milliseconds PollInterval{50};

    /// Takes the error classes for codes that RpcException.h does not define.
    explicit RpcConnection(const std::vector<RpcExceptionFactory::Kind>& errorTypes = {});
    ~RpcConnection();

    // Opening and closing.

    /// Does nothing while connected. Throws RpcConnectionException, with the cause, if it fails.
    void Connect(const std::string& host, int port);
    /// Does nothing unless connected. Waiting calls fail.
    void Disconnect();
    /// Disconnects for good: a Connect in progress ends immediately, and later ones fail.
    void Close();

    RpcConnectionState State() const { return _state; }
    /// Raised on the thread that disconnects.
    Engine::Event<> Disconnected;
    /// Raised after the connection is lost, on a thread of the connection, while the lock for connecting and
    /// disconnecting is held: a handler may reconnect, but must not wait for another thread that does.
    Engine::Event<> ConnectionFailed;

    // Remote calls, made by the service proxies.

    /// Sends the request and waits for its response. Throws RpcConnectionException, RpcTimeoutException or
    /// OperationCancelledError.
    Protobuf::RpcResponse Call(Protobuf::RpcRequest request, const Engine::CancellationToken& token);
    const RpcExceptionFactory& ExceptionFactory() const { return _exceptionFactory; }
    /// Responses that nobody has taken yet.
    int PendingCount() const;

    template <class Proxy>
    std::shared_ptr<Proxy> Create() {
        return std::make_shared<Proxy>(shared_from_this());
    }

    // Events from the server.

    /// Opening a new connection removes all listeners.
    void RegisterListener(const std::shared_ptr<RpcEventListener>& listener);
    void UnregisterListener(const std::shared_ptr<RpcEventListener>& listener);
    /// While delivery is off, events are kept. Opening a new connection switches it on.
    void SetEventsEnabled(bool isEnabled);
    bool EventsEnabled() const;

    // Settings.

    milliseconds ConnectTimeout() const { return _connectTimeout; }
    void SetConnectTimeout(milliseconds time) { _connectTimeout = time; }
    milliseconds CallTimeout() const { return _callTimeout; }
    void SetCallTimeout(milliseconds time) { _callTimeout = time; }
    /// How often a heartbeat is sent, and how long the server may be silent after one. Changes to this and to
    /// the heartbeat's byte apply to the next connection.
    milliseconds HeartbeatInterval() const { return _heartbeatInterval; }
    void SetHeartbeatInterval(milliseconds time) { _heartbeatInterval = time; }
    std::uint8_t HeartbeatByte() const { return _heartbeatByte; }
    void SetHeartbeatByte(std::uint8_t value) { _heartbeatByte = value; }

  private:
    struct Session;

    std::shared_ptr<Session> CurrentSession() const;
    void HealthCheckLoop(Session& session);
    bool CheckHealth(Session& session);
    void FailConnection(Session& session);

    const RpcExceptionFactory _exceptionFactory;
    std::atomic<RpcConnectionState> _state = RpcConnectionState::Disconnected;
    std::atomic<milliseconds> _connectTimeout{milliseconds(10'000)};
    std::atomic<milliseconds> _callTimeout{milliseconds(10'000)};
    std::atomic<milliseconds> _heartbeatInterval{milliseconds(10'000)};
    std::atomic<std::uint8_t> _heartbeatByte = 1;

    mutable std::mutex _mutex;  // guards the two below, held for a moment only
    std::shared_ptr<Session> _session;
    Engine::CancellationSource _closing;
};

}  // namespace Vornhelm::RpcSupport
