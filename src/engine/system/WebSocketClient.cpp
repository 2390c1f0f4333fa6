#include "engine/system/WebSocketClient.h"

#include <openssl/crypto.h>

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <deque>
#include <future>
#include <thread>

#include "engine/runtime/RealTimeWork.h"
#include "engine/system/WebSocketStream.h"

namespace Engine {
namespace {

namespace asio = boost::asio;
using Code = std::error_code;

/// The limit for received data that has not been read. Any more waits in the network.
constexpr size_t MaxUnread = 16 << 20;
constexpr size_t LargestFrame = 16 << 20;
constexpr std::chrono::seconds ClosingLimit{5};

/// Returns the context of the single thread that serves all connections. It runs until the process ends.
asio::io_context& Network() {
    static asio::io_context& context = [&]() -> asio::io_context& {
        OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);  // the thread may outlive what exit destroys
        // Create the table for converting errors now, not at first use. Exit destroys statics in reverse
        // order, so the thread ends before the table is gone.
        static_cast<void>(Code(boost::system::error_code(asio::error::eof)));
        auto* made = new asio::io_context(1);
        std::promise<void> end;
        static std::future<void>& ended = *new std::future<void>(end.get_future());
        std::thread([made, end = std::move(end)]() mutable {
            const auto work = asio::make_work_guard(*made);
            made->run();
            OPENSSL_thread_stop();  // otherwise it would happen while the process exits
            end.set_value();
        }).detach();
        std::atexit([] {
            Network().stop();
            ended.wait_for(std::chrono::seconds(1));
        });
        return *made;
    }();
    return context;
}

struct Address {
    bool isSecure;
    std::string host, port, path;

    explicit Address(const std::string& text) {
        isSecure = text.starts_with("wss://");
        if (!isSecure && !text.starts_with("ws://")) throw ArgumentError("not a websocket address: " + text);
        const size_t start = text.find("//") + 2;
        const size_t end = std::min(text.find('/', start), text.size());
        host = text.substr(start, end - start);
        path = end < text.size() ? text.substr(end) : "/";
        port = isSecure ? "443" : "80";
        const size_t colon = host.rfind(':');
        if (colon != std::string::npos && host.find(']', colon) == std::string::npos) {
            port = host.substr(colon + 1);
            host.resize(colon);
        }
        if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
        if (host.empty()) throw ArgumentError("a websocket address without a host: " + text);
    }
};

std::optional<asio::ssl::context> MakeEncryption(const Address& address) {
    if (!address.isSecure) return std::nullopt;
    asio::ssl::context context(asio::ssl::context::tls_client);
    context.set_default_verify_paths();
    return context;
}

}  // namespace

/// The part on the network thread. Start and all functions below it run there.
class WebSocketClient::Connection : public std::enable_shared_from_this<Connection> {
  public:
    Connection(const Address& address, Limits limits)
        : _address(address),
          _limits(limits),
          _encryption(MakeEncryption(address)),
          _stream(Network(), _encryption ? &*_encryption : nullptr),
          _openingTimer(Network()) {}

    std::atomic<State> state = State::Opening;
    std::optional<std::time_t> hostTime;  // set before the state is Open
    const TaskSource<> opened;

    void Post(std::function<void(Connection&)> work) {
        asio::post(Network(), [self = shared_from_this(), work = std::move(work)] { work(*self); });
    }

    void Start() {
        _openingTimer.expires_after(_limits.opening);
        _openingTimer.async_wait([self = shared_from_this()](Code code) {
            // The timer may already have fired when opening the connection cancelled it.
            if (!code && self->state == State::Opening) self->Fail("no answer in time");
        });
        _stream.Open(_address.host, _address.port, _address.path, [self = shared_from_this()](Code code) {
            if (code) self->_certificateProblem = self->_stream.GetCertificateProblem();
            if (!self->HasFailed(code)) self->OnOpened();
        });
    }

    void Send(std::string text, TaskSource<> source) {
        if (state != State::Open) {
            source.TrySetError(WebSocketError("the connection is not open").ToPointer());
            return;
        }
        _outgoing.push_back({std::move(text), source});
        if (_outgoing.size() == 1) WriteNext();
    }

    void Receive(size_t maxBytes, TaskSource<Received> source) {
        if (_receiver) {
            source.TrySetError(InvalidOperationError("another receive is still waiting").ToPointer());
            return;
        }
        _receiver = std::move(source);
        _maxBytes = std::max<size_t>(maxBytes, 1);
        Deliver();
        ReadOn();
    }

    void Close(int status, std::string description, TaskSource<> source) {
        if (state != State::Open) {
            Fail("the connection was closed");
            source.TrySetResult();
            return;
        }
        _closing = {uint16_t(status), std::move(description), source};
        if (_outgoing.empty()) SendClose();
    }

    void Fail(const std::string& why) {
        if (state == State::Closed && !_error.empty()) return;
        state = State::Closed;
        _error = why;
        _openingTimer.cancel();
        _stream.Drop();
        const auto error = MakeError("the connection to " + _address.host + " failed: " + why);
        opened.TrySetError(error);
        for (const Outgoing& frame : _outgoing) frame.source.TrySetError(error);
        if (_closing) _closing->source.TrySetResult();
        Deliver();
        _work.reset();
    }

  private:
    struct Outgoing {
        std::string text;
        TaskSource<> source;
    };
    struct Frame {
        std::string text;
        bool isWhole = false;
    };
    struct Closing {
        uint16_t status;
        std::string description;
        TaskSource<> source;
    };

    std::exception_ptr MakeError(const std::string& message) const {
        switch (_certificateProblem) {
            case WebSocketStream::CertificateProblem::Date:
                return CertificateDateError(message).ToPointer();
            case WebSocketStream::CertificateProblem::Identity:
                return CertificateError(message).ToPointer();
            case WebSocketStream::CertificateProblem::None:
                break;
        }
        return WebSocketError(message).ToPointer();
    }

    bool HasFailed(Code code) {
        if (state == State::Closed) return true;
        if (code) Fail(WebSocketStream::IsTimeout(code) ? "no data arrived for too long" : code.message());
        return bool(code);
    }

    void OnOpened() {
        _openingTimer.cancel();
        // Not earlier, because opening has a limit of its own. This also makes the library send pings:
        // otherwise it would end an idle connection even while the service pings.
        _stream.SetLimits(ClosingLimit, _limits.silence, LargestFrame);
        hostTime = _stream.HostTime();
        state = State::Open;
        opened.TrySetResult();
        ReadOn();
    }

    void WriteNext() {
        _stream.Write(_outgoing.front().text, [self = shared_from_this()](Code code) {
            if (!self->HasFailed(code)) self->OnWritten();
        });
    }

    void OnWritten() {
        _outgoing.front().source.TrySetResult();
        _outgoing.pop_front();
        if (!_outgoing.empty()) {
            WriteNext();
        } else if (_closing) {
            SendClose();
        }
    }

    /// Reads ahead, so that pings are answered, but only up to a limit.
    void ReadOn() {
        if (_isReading || _unread >= MaxUnread || state != State::Open) return;
        _isReading = true;
        _stream.Read([self = shared_from_this()](Code code, const std::string& text, bool endsFrame) {
            if (WebSocketStream::IsClosedByPeer(code)) {
                self->OnClosed();
            } else if (!self->HasFailed(code)) {
                self->OnRead(text, endsFrame);
            }
        });
    }

    void OnRead(std::string_view text, bool endsFrame) {
        if (_frames.empty() || _frames.back().isWhole) _frames.emplace_back();
        _frames.back().text += text;
        _frames.back().isWhole = endsFrame;
        _unread += text.size();
        _isReading = false;
        Deliver();
        ReadOn();
    }

    void SendClose() {
        _stream.Close(_closing->status, _closing->description,
                      [self = shared_from_this()](Code) { self->OnClosed(); });
    }

    void OnClosed() {
        state = State::Closed;
        _hasEnded = true;
        Fail("it was closed");
    }

    /// Gives the receiver the data that is available.
    void Deliver() {
        if (!_receiver) return;
        if (!_frames.empty() && (_frames.front().isWhole || _frames.front().text.size() >= _maxBytes)) {
            Frame& frame = _frames.front();
            Received piece;
            piece.endsFrame = frame.isWhole && frame.text.size() <= _maxBytes;
            piece.text = frame.text.substr(0, _maxBytes);
            _unread -= piece.text.size();
            frame.text.erase(0, piece.text.size());
            if (piece.endsFrame) _frames.pop_front();
            std::exchange(_receiver, std::nullopt)->TrySetResult(std::move(piece));
        } else if (_hasEnded) {
            std::exchange(_receiver, std::nullopt)->TrySetResult(Received{{}, true, true});
        } else if (state == State::Closed) {
            std::exchange(_receiver, std::nullopt)
                ->TrySetError(WebSocketError("the connection to " + _address.host + " was lost: " + _error)
                                  .ToPointer());
        }
    }

    const Address _address;
    const Limits _limits;
    std::optional<asio::ssl::context> _encryption;
    WebSocketStream _stream;
    asio::steady_timer _openingTimer;
    std::deque<Outgoing> _outgoing;
    std::optional<Closing> _closing;
    std::deque<Frame> _frames;
    size_t _unread = 0;
    bool _isReading = false;
    std::optional<TaskSource<Received>> _receiver;
    size_t _maxBytes = 0;
    bool _hasEnded = false;  // either side has closed the websocket
    WebSocketStream::CertificateProblem _certificateProblem = {};
    std::string _error;
    std::optional<RealTimeWork> _work{std::in_place};
};

namespace {

template <class T = void>
Task<T> NotOpen() {
    return Task<T>::FromError(WebSocketError("the connection is not open").ToPointer());
}

}  // namespace

WebSocketClient::State WebSocketClient::GetState() const {
    return _connection ? _connection->state.load() : State::Unconnected;
}

std::optional<std::time_t> WebSocketClient::HostTime() const {
    return IsOpen() ? _connection->hostTime : std::nullopt;
}

Task<> WebSocketClient::OpenAsync(std::string address) {
    try {
        if (_connection) throw InvalidOperationError("the connection has already been opened");
        _connection = std::make_shared<Connection>(Address(address), _limits);
    } catch (...) {
        return Task<>::FromError(std::current_exception());
    }
    _connection->Post([](Connection& connection) { connection.Start(); });
    return _connection->opened.GetTask();
}

Task<> WebSocketClient::SendAsync(std::string text) {
    if (!_connection) return NotOpen();
    const TaskSource<> source;
    _connection->Post([=](Connection& connection) { connection.Send(text, source); });
    return source.GetTask();
}

Task<WebSocketClient::Received> WebSocketClient::ReceiveAsync(std::size_t maxBytes) {
    if (!_connection) return NotOpen<Received>();
    const TaskSource<Received> source;
    _connection->Post([=](Connection& connection) { connection.Receive(maxBytes, source); });
    return source.GetTask();
}

Task<> WebSocketClient::CloseAsync(int status, std::string description) {
    if (!_connection) return Task<>::FromResult();
    const TaskSource<> source;
    _connection->Post([=](Connection& connection) { connection.Close(status, description, source); });
    return source.GetTask();
}

void WebSocketClient::Abort() {
    if (_connection) _connection->Post([](Connection& connection) { connection.Fail("it was dropped"); });
}

}  // namespace Engine
