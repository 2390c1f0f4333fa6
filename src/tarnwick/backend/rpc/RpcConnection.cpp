#include "tarnwick/backend/rpc/RpcConnection.h"

#include <algorithm>
#include <array>
#include <condition_variable>
#include <deque>
#include <optional>
#include <thread>

#include "engine/runtime/TcpSocket.h"
#include "protocol/backend/RpcFraming.h"
#include "tarnwick/backend/rpc/PendingCallTable.h"
#include "tarnwick/backend/rpc/RpcEventDispatcher.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::RpcSupport {

namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

/// Far above the largest answer; a longer frame is considered garbage.
constexpr std::int32_t LargestFrame = 64 << 20;

/// The server has closed its side.
class StreamClosedException : public Engine::ErrorKind<StreamClosedException, Engine::SocketError> {
    using ErrorKind::ErrorKind;
};

/// Guards connecting, disconnecting and the health checks of all connections.
std::recursive_mutex& ConnectionLock() {
    static std::recursive_mutex& lock = *new std::recursive_mutex;
    return lock;
}

/// Lets a thread sleep until there is something to do, but never longer than one poll interval.
class Alarm {
  public:
    void Ring() {
        {
            std::lock_guard lock(_mutex);
            _isRung = true;
        }
        _rung.notify_one();
    }
    void Sleep() {
        std::unique_lock lock(_mutex);
        _rung.wait_for(lock, RpcConnection::PollInterval, [this] { return _isRung; });
        _isRung = false;
    }

  private:
    std::mutex _mutex;
    std::condition_variable _rung;
    bool _isRung = false;
};

/// A thread of a connection. Join and the destructor wait for its end, unless it calls them itself.
class Worker {
  public:
    ~Worker() {
        if (!_thread.joinable()) return;
        if (IsCurrent()) {
            _thread.detach();
        } else {
            _thread.join();
        }
    }

    template <class Work>
    void Start(Work work) {
        std::lock_guard lock(_mutex);
        _isAlive = true;
        _thread = std::thread([this, work = std::move(work)]() mutable {
            try {
                work();
            } catch (...) {
                RpcLog::Exception(std::current_exception());
            }
            _isAlive = false;
        });
    }
    void Join() {
        std::lock_guard lock(_mutex);
        if (_thread.joinable() && !IsCurrent()) _thread.join();
    }
    bool IsAlive() const { return _isAlive; }

  private:
    bool IsCurrent() const { return _thread.get_id() == std::this_thread::get_id(); }

    std::mutex _mutex;
    std::thread _thread;
    std::atomic<bool> _isAlive = false;
};

}  // namespace

/// One open connection and everything that ends with it. Threads and waiting calls hold their own session, so
/// a later connection shares nothing with an earlier one.
struct RpcConnection::Session {
    std::unique_ptr<Engine::TcpSocket> socket;
    milliseconds heartbeatInterval{};
    std::string heartbeat;
    std::atomic<bool> isOpen = false;

    PendingCallTable responses;
    RpcEventDispatcher dispatcher;

    Worker writer, reader, eventPump, healthCheck;
    Alarm requestQueued, eventQueued, healthChanged;

    std::atomic<bool> hasTraffic = true;  // cleared by each heartbeat, set by everything that arrives
    std::optional<Clock::time_point> silentSince;  // used by the health check

    /// Queues the request. If the socket is free, the caller's thread writes a small one at once, because
    /// waking the writer takes time.
    void Send(Protobuf::RpcRequest request);

    void WriterLoop();
    void ReaderLoop();
    void EventPumpLoop();
    void Close();

  private:
    /// Returns the next request, unless it is larger than `maxBytes`.
    std::optional<Protobuf::RpcRequest> TakeRequest(size_t maxBytes = SIZE_MAX);
    bool HasRequests();
    void WriteRequest(const Protobuf::RpcRequest& request);
    std::string ReadFrame();
    void Read(char* target, size_t size);
    void HandleFrame(const std::string& payload);
    void MarkTraffic();

    std::mutex _writing;  // held while writing to the socket
    std::mutex _requestMutex;
    std::deque<Protobuf::RpcRequest> _requests;

    std::array<char, 64 << 10> _received;
    size_t _receivedBegin = 0;
    size_t _receivedEnd = 0;
};

// --- The writer ---

void RpcConnection::Session::WriterLoop() {
    auto lastHeartbeat = Clock::now();
    try {
        while (isOpen) {
            {
                std::lock_guard lock(_writing);
                while (const auto request = TakeRequest()) WriteRequest(*request);
                if (Clock::now() - lastHeartbeat > heartbeatInterval) {
                    lastHeartbeat = Clock::now();
                    hasTraffic = false;  // before the server can answer
                    socket->Write(heartbeat.data(), heartbeat.size());
                    RpcLog::Debug("heartbeat written");
                }
            }
            requestQueued.Sleep();
        }
    } catch (const Engine::SocketError& error) {
        RpcLog::Debug("the writer ends: " + error.Message());
    }
    healthChanged.Ring();
}

void RpcConnection::Session::Send(Protobuf::RpcRequest request) {
    constexpr size_t small = 4 << 10;
    {
        std::lock_guard lock(_requestMutex);
        _requests.push_back(std::move(request));
    }
    if (std::unique_lock lock(_writing, std::try_to_lock); lock && socket->IsWritable()) {
        try {
            if (const auto next = TakeRequest(small)) WriteRequest(*next);
        } catch (const Engine::SocketError& error) {
            RpcLog::Debug("a request is lost: " + error.Message());
            socket->Close();  // part of it may have been sent, so nothing can follow it
        }
    }
    if (HasRequests()) requestQueued.Ring();
}

std::optional<Protobuf::RpcRequest> RpcConnection::Session::TakeRequest(size_t maxBytes) {
    std::lock_guard lock(_requestMutex);
    if (_requests.empty() || _requests.front().ByteSizeLong() > maxBytes) return std::nullopt;
    std::optional<Protobuf::RpcRequest> request = std::move(_requests.front());
    _requests.pop_front();
    return request;
}

bool RpcConnection::Session::HasRequests() {
    std::lock_guard lock(_requestMutex);
    return !_requests.empty();
}

void RpcConnection::Session::WriteRequest(const Protobuf::RpcRequest& request) {
    const std::string frame = FrameBytes(request.SerializeAsString());
    socket->Write(frame.data(), frame.size());
    if (RpcLog::DebugEnabled) {
        RpcLog::Debug("written " + std::to_string(frame.size()) + " bytes: " + request.service() + "." +
                      request.method() + " " + request.id());
    }
}

// --- The reader ---

void RpcConnection::Session::ReaderLoop() {
    try {
        while (isOpen) {
            const std::string payload = ReadFrame();
            if (payload.size() >= SmallestMessage) HandleFrame(payload);
        }
    } catch (const Engine::SocketError& error) {
        RpcLog::Debug("the reader ends: " + error.Message());
    } catch (...) {
        RpcLog::Exception(std::current_exception());
    }
    healthChanged.Ring();
}

std::string RpcConnection::Session::ReadFrame() {
    char header[FrameHeaderSize];
    Read(header, sizeof(header));
    const std::int32_t length = FrameLength(header);
    if (length < 0 || length > LargestFrame) {
        throw Engine::OutOfRangeError("the backend announced a frame of " + std::to_string(length) +
                                      " bytes");
    }
    // Grow with the bytes that arrive, so that an announcement alone costs little memory.
    std::string payload;
    while (payload.size() < size_t(length)) {
        const size_t begin = payload.size();
        const size_t count = std::min(size_t(length) - begin, _received.size());
        payload.resize(begin + count);
        Read(payload.data() + begin, count);
    }
    return payload;
}

void RpcConnection::Session::Read(char* target, size_t size) {
    while (size > 0) {
        if (_receivedBegin == _receivedEnd) {
            _receivedEnd = socket->Read(_received.data(), _received.size());
            _receivedBegin = 0;
            if (_receivedEnd == 0) throw StreamClosedException("the backend closed the connection");
            MarkTraffic();
        }
        const size_t count = std::min(size, _receivedEnd - _receivedBegin);
        std::copy_n(_received.data() + _receivedBegin, count, target);
        _receivedBegin += count;
        target += count;
        size -= count;
    }
}

void RpcConnection::Session::MarkTraffic() {
    if (!hasTraffic.exchange(true)) RpcLog::Debug("the backend answers");
}

void RpcConnection::Session::HandleFrame(const std::string& payload) {
    Protobuf::RpcFrame frame;
    if (!frame.ParseFromString(payload)) {
        RpcLog::Exception(Engine::ArgumentError("the backend sent a frame that cannot be read").ToPointer());
    } else if (frame.has_response()) {
        if (RpcLog::DebugEnabled) RpcLog::Debug("received the response to " + frame.response().id());
        responses.Add(std::move(*frame.mutable_response()), heartbeatInterval);
    } else if (frame.has_event()) {
        if (RpcLog::DebugEnabled) {
            RpcLog::Debug("received " + frame.event().listener() + "." + frame.event().eventname());
        }
        dispatcher.Enqueue(std::move(*frame.mutable_event()));
        eventQueued.Ring();
    } else {
        RpcLog::Error("the backend sent a frame with neither a response nor an event");
    }
}

// --- The event pump, and closing the session ---

void RpcConnection::Session::EventPumpLoop() {
    while (isOpen) {
        dispatcher.DeliverQueued();
        eventQueued.Sleep();
    }
    healthChanged.Ring();
}

void RpcConnection::Session::Close() {
    isOpen = false;
    socket->Close();
    requestQueued.Ring();
    eventQueued.Ring();
    healthChanged.Ring();
}

// --- The connection ---

RpcConnection::RpcConnection(const std::vector<RpcExceptionFactory::Kind>& errorTypes)
    : _exceptionFactory(errorTypes), _session(std::make_shared<Session>()) {}

RpcConnection::~RpcConnection() {
    Disconnected.Clear();
    Close();
}

std::shared_ptr<RpcConnection::Session> RpcConnection::CurrentSession() const {
    std::lock_guard lock(_mutex);
    return _session;
}

namespace {

std::unique_ptr<Engine::TcpSocket> OpenSocket(const std::string& host, int port, milliseconds limit,
                                              const Engine::CancellationToken& token) {
    try {
        return Engine::TcpSocket::Connect(host, port, limit, token);
    } catch (const Engine::SocketTimeoutError& error) {
        throw RpcConnectionException(error.Message());
    }
}

}  // namespace

void RpcConnection::Connect(const std::string& host, int port) {
    std::lock_guard connecting(ConnectionLock());
    if (_state == RpcConnectionState::Connected) return;
    RpcLog::Debug("connecting");
    auto session = std::make_shared<Session>();
    try {
        session->socket = OpenSocket(host, port, _connectTimeout, _closing.Token());
        session->heartbeatInterval = _heartbeatInterval;
        // A blocked writer sends no heartbeats, and without them, a silent server goes unnoticed. So a write
        // may not take longer than it takes to detect silence.
        session->socket->SetWriteTimeLimit(2 * session->heartbeatInterval);
        session->heartbeat = FrameBytes(std::string(1, char(_heartbeatByte.load())));
        session->isOpen = true;

        std::lock_guard lock(_mutex);
        _closing.Token().ThrowIfCancelled();
        _session = session;
        _state = RpcConnectionState::Connected;
    } catch (...) {
        _state = RpcConnectionState::ConnectionFailed;
        RpcLog::Exception(std::current_exception());
        throw RpcConnectionException("no connection to " + host + ":" + std::to_string(port),
                                     std::current_exception());
    }
    RpcLog::Debug("connected");
    session->writer.Start([session] { session->WriterLoop(); });
    session->reader.Start([session] { session->ReaderLoop(); });
    session->eventPump.Start([session] { session->EventPumpLoop(); });
    session->healthCheck.Start([this, session] { HealthCheckLoop(*session); });
}

void RpcConnection::Disconnect() {
    RpcLog::Debug("disconnecting");
    std::shared_ptr<Session> session;
    {
        std::lock_guard connecting(ConnectionLock());
        if (_state != RpcConnectionState::Connected) return;
        _state = RpcConnectionState::Disconnected;
        session = CurrentSession();
        session->Close();
        session->reader.Join();
        session->writer.Join();
    }
    session->eventPump.Join();
    session->healthCheck.Join();
    Disconnected.Raise();
}

void RpcConnection::Close() {
    {
        std::lock_guard lock(_mutex);
        _closing.Cancel();
    }
    Disconnect();
}

// --- The health check ---

/// This object may be gone as soon as the lock is released and the session closed. The thread may outlive it,
/// and then only uses the session.
void RpcConnection::HealthCheckLoop(Session& session) {
    while (CheckHealth(session)) session.healthChanged.Sleep();
}

bool RpcConnection::CheckHealth(Session& session) {
    std::lock_guard connecting(ConnectionLock());
    if (!session.isOpen) return false;

    const bool isConnected = session.socket->IsConnected();
    const bool writes = session.writer.IsAlive();
    const bool reads = session.reader.IsAlive();
    const bool pumps = session.eventPump.IsAlive();
    const bool isAlive = isConnected && writes && reads && pumps;
    if (!isAlive && RpcLog::DebugEnabled) {
        const auto text = [](bool value) { return value ? "yes" : "no"; };
        RpcLog::Debug(std::string("the connection is broken. Socket connected: ") + text(isConnected) +
                      ", writer alive: " + text(writes) + ", reader alive: " + text(reads) +
                      ", event pump alive: " + text(pumps));
    }

    if (session.hasTraffic) {
        session.silentSince.reset();
    } else if (!session.silentSince) {
        session.silentSince = Clock::now();
    }
    const bool isSilent =
        session.silentSince && Clock::now() - *session.silentSince >= session.heartbeatInterval;
    if (isSilent) RpcLog::Debug("the backend has fallen silent");

    if (isAlive && !isSilent) return true;
    FailConnection(session);
    return false;
}

void RpcConnection::FailConnection(Session& session) {
    RpcLog::Debug("the connection failed");
    _state = RpcConnectionState::ConnectionFailed;
    session.Close();
    session.reader.Join();
    session.writer.Join();
    session.eventPump.Join();
    // A handler may destroy this connection.
    for (const StateChangedHandler& handler : ConnectionFailed.Handlers()) handler();
}

// --- Calls and events ---

Protobuf::RpcResponse RpcConnection::Call(Protobuf::RpcRequest request,
                                          const Engine::CancellationToken& token) {
    const auto session = CurrentSession();
    if (!session->isOpen) throw RpcConnectionException();

    const auto begin = Clock::now();
    const milliseconds limit = _callTimeout;
    const std::string id = request.id();
    const std::string name = request.service() + "." + request.method();
    session->Send(std::move(request));
    while (session->isOpen) {
        if (Clock::now() - begin >= limit) {
            throw RpcTimeoutException(name + " was not answered within " + std::to_string(limit.count()) +
                                      " ms");
        }
        if (auto response = session->responses.Get(id, PollInterval)) return std::move(*response);
        token.ThrowIfCancelled();
    }
    throw RpcConnectionException();
}

int RpcConnection::PendingCount() const {
    return CurrentSession()->responses.Count();
}

void RpcConnection::RegisterListener(const std::shared_ptr<RpcEventListener>& listener) {
    CurrentSession()->dispatcher.AddListener(listener, listener->EventTable());
}

void RpcConnection::UnregisterListener(const std::shared_ptr<RpcEventListener>& listener) {
    CurrentSession()->dispatcher.RemoveListener(listener.get());
}

void RpcConnection::SetEventsEnabled(bool isEnabled) {
    const auto session = CurrentSession();
    session->dispatcher.SetEnabled(isEnabled);
    session->eventQueued.Ring();
}

bool RpcConnection::EventsEnabled() const {
    return CurrentSession()->dispatcher.IsEnabled();
}

}  // namespace Vornhelm::RpcSupport
