#include "engine/system/WebSocketStream.h"

#include <curl/curl.h>
#include <sys/socket.h>

#include <array>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <ctime>
#include <optional>

namespace Engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using Code = boost::system::error_code;

/// Wraps any handler of the library, so that the code below only has to know one type.
class Completion {
  public:
    template <class Handler>
    explicit Completion(Handler handler) : _call(std::make_unique<CallOf<Handler>>(std::move(handler))) {}
    void operator()(Code code, size_t size = 0) { std::exchange(_call, nullptr)->Run(code, size); }

  private:
    struct Call {
        virtual ~Call() = default;
        virtual void Run(Code code, size_t size) = 0;
    };
    template <class Handler>
    struct CallOf final : Call {
        explicit CallOf(Handler given) : handler(std::move(given)) {}
        void Run(Code code, size_t size) override {
            if constexpr (std::is_invocable_v<Handler&, Code, size_t>) {
                handler(code, size);
            } else {
                handler(code);
            }
        }
        Handler handler;
    };
    std::unique_ptr<Call> _call;
};

/// Formats a time as in HTTP headers: "Thu, 31 Dec 2026 07:44:32 GMT".
std::string WriteDate(std::time_t time) {
    std::tm parts{};
    gmtime_r(&time, &parts);
    std::array<char, 40> text;
    return {text.data(), std::strftime(text.data(), text.size(), "%a, %d %b %Y %H:%M:%S GMT", &parts)};
}
std::optional<std::time_t> ReadDate(const std::string& text) {
    const std::time_t time = curl_getdate(text.c_str(), nullptr);
    return time < 0 ? std::nullopt : std::optional(time);
}

/// Passes the completion of operations to a runner.
class RunnerExecutor {
  public:
    RunnerExecutor(asio::io_context& network, WebSocketStream::Runner runner)
        : _network(&network), _runner(std::make_shared<WebSocketStream::Runner>(std::move(runner))) {}

    // --- Required by the library for an executor ---

    template <class Work>
    void execute(Work work) const {
        // The library's work can be moved, but not copied.
        (*_runner)([kept = std::make_shared<Work>(std::move(work))] { std::move (*kept)(); });
    }
    asio::execution_context& query(asio::execution::context_t) const noexcept { return *_network; }
    static constexpr asio::execution::blocking_t query(asio::execution::blocking_t) noexcept {
        return asio::execution::blocking.never;
    }
    bool operator==(const RunnerExecutor& other) const noexcept { return _runner == other._runner; }
    bool operator!=(const RunnerExecutor& other) const noexcept { return _runner != other._runner; }

  private:
    asio::io_context* _network;
    std::shared_ptr<WebSocketStream::Runner> _runner;
};

asio::any_io_executor ExecutorFor(asio::io_context& network, WebSocketStream::Runner runner) {
    if (!runner) return network.get_executor();
    return RunnerExecutor(network, std::move(runner));
}

}  // namespace

/// The connection below the websocket: one type for the library, encrypted or not.
class WebSocketStream::Wire {
  public:
    using executor_type = beast::tcp_stream::executor_type;

    Wire(const executor_type& executor, asio::ssl::context* encryption) : plain(executor) {
        if (encryption) tls.emplace(plain, *encryption);
    }

    // --- Required by the library for a stream, which may transfer fewer bytes than there are ---

    executor_type get_executor() noexcept { return plain.get_executor(); }

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        asio::mutable_buffer first;
        for (auto at = asio::buffer_sequence_begin(buffers); at != asio::buffer_sequence_end(buffers); ++at) {
            if (first.size() == 0) first = *at;
        }
        Read(first, Completion(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        Pieces pieces;
        size_t count = 0;
        for (auto at = asio::buffer_sequence_begin(buffers); at != asio::buffer_sequence_end(buffers); ++at) {
            if (count < pieces.size() && asio::const_buffer(*at).size() > 0) pieces[count++] = *at;
        }
        Write(pieces, Completion(std::forward<Handler>(handler)));
    }
    template <class Handler>
    friend void async_teardown(beast::role_type role, Wire& wire, Handler&& handler) {
        wire.End(role, Completion(std::forward<Handler>(handler)));
    }
    friend void beast_close_socket(Wire& wire) { wire.plain.close(); }

    beast::tcp_stream plain;
    std::optional<beast::ssl_stream<beast::tcp_stream&>> tls;

  private:
    using Pieces = std::array<asio::const_buffer, 4>;

    void Read(asio::mutable_buffer buffer, Completion done) {
        tls ? tls->async_read_some(buffer, std::move(done)) : plain.async_read_some(buffer, std::move(done));
    }
    void Write(const Pieces& pieces, Completion done) {
        tls ? tls->async_write_some(pieces, std::move(done))
            : plain.async_write_some(pieces, std::move(done));
    }
    void End(beast::role_type role, Completion done) {
        if (tls) return tls->async_shutdown(std::move(done));
        websocket::async_teardown(role, plain.socket(), std::move(done));
    }
};

struct WebSocketStream::Data {
    Data(asio::io_context& network, asio::ssl::context* encryption, Runner runner)
        : stream(ExecutorFor(network, std::move(runner)), encryption), resolver(network) {}
    Wire& GetWire() { return stream.next_layer(); }

    void Secure(asio::ssl::stream_base::handshake_type side, std::function<void(Code)> done) {
        if (!GetWire().tls) return done({});
        GetWire().tls->async_handshake(side, std::move(done));
    }

    websocket::stream<Wire> stream;
    tcp::resolver resolver;
    beast::flat_buffer buffer;
    std::optional<http::request_parser<http::string_body>> parser;
    http::request<http::string_body> request;
    http::response<http::string_body> response;
    websocket::response_type handshake;  // of the host to which this end has connected
};

WebSocketStream::WebSocketStream(asio::io_context& network, asio::ssl::context* encryption, Runner runner)
    : _data(std::make_unique<Data>(network, encryption, std::move(runner))) {}
WebSocketStream::~WebSocketStream() = default;

void WebSocketStream::Open(std::string host, std::string port, std::string path, Done done) {
    const auto shakeHands = [=, this](Code code) {
        if (code) return done(code);
        const std::string name = host.find(':') == std::string::npos ? host : "[" + host + "]";
        _data->stream.async_handshake(_data->handshake, name + ":" + port, path, done);
    };
    const auto secure = [=, this](Code code, const tcp::endpoint&) {
        if (code) return done(code);
        Wire& wire = _data->GetWire();
        Code ignored;
        wire.plain.socket().set_option(tcp::no_delay(true), ignored);
        if (wire.tls) {
            SSL_set_tlsext_host_name(wire.tls->native_handle(), host.c_str());
            wire.tls->set_verify_mode(asio::ssl::verify_peer);
            wire.tls->set_verify_callback(asio::ssl::host_name_verification(host));
        }
        _data->Secure(asio::ssl::stream_base::client, shakeHands);
    };
    const auto connect = [=, this](Code code, const tcp::resolver::results_type& found) {
        if (code) return done(code);
        _data->GetWire().plain.async_connect(found, secure);
    };
    _data->resolver.async_resolve(tcp::v4(), host, port, connect);
}

void WebSocketStream::Adopt(int handle) {
    sockaddr_storage address{};
    socklen_t size = sizeof(address);
    getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size);
    _data->GetWire().plain.socket().assign(address.ss_family == AF_INET6 ? tcp::v6() : tcp::v4(), handle);
}

void WebSocketStream::ReadRequest(std::chrono::milliseconds limit, size_t maxBytes,
                                  std::function<void(std::error_code, const Request&)> done) {
    _data->GetWire().plain.expires_after(limit);
    _data->Secure(asio::ssl::stream_base::server, [=, this](Code code) {
        if (code) return done(code, {});
        _data->parser.emplace();
        _data->parser->header_limit(std::uint32_t(maxBytes));
        _data->parser->body_limit(maxBytes);
        http::async_read(_data->GetWire(), _data->buffer, *_data->parser, [=, this](Code failure, size_t) {
            if (failure) return done(failure, {});
            auto& request = _data->request = _data->parser->release();
            _data->buffer.clear();
            done({}, {.wantsWebSocket = websocket::is_upgrade(request),
                      .isGet = request.method() == http::verb::get,
                      .target = std::string(request.target()),
                      .host = std::string(request[http::field::host])});
        });
    });
}

std::optional<std::time_t> WebSocketStream::HostTime() const {
    return ReadDate(std::string(_data->handshake[http::field::date]));
}

WebSocketStream::CertificateProblem WebSocketStream::GetCertificateProblem() const {
    if (!_data->GetWire().tls) return CertificateProblem::None;
    switch (SSL_get_verify_result(_data->GetWire().tls->native_handle())) {
        case X509_V_OK:
            return CertificateProblem::None;
        case X509_V_ERR_CERT_NOT_YET_VALID:
        case X509_V_ERR_CERT_HAS_EXPIRED:
            return CertificateProblem::Date;
        default:
            return CertificateProblem::Identity;
    }
}

void WebSocketStream::Accept(Done done) {
    _data->GetWire().plain.expires_never();  // from here on, the websocket has its own limits
    _data->stream.set_option(websocket::stream_base::decorator([](websocket::response_type& answer) {
        answer.set(http::field::date, WriteDate(std::time(nullptr)));
    }));
    _data->stream.async_accept(_data->request, std::move(done));
}

void WebSocketStream::Answer(const std::string& type, std::optional<std::string> content, Done done) {
    auto& response = _data->response;
    response = {content ? http::status::ok : http::status::not_found, _data->request.version()};
    if (content) {
        response.set(http::field::content_type, type);
        response.body() = std::move(*content);
    }
    response.keep_alive(false);
    response.prepare_payload();
    http::async_write(_data->GetWire(), response, [=](Code code, size_t) { done(code); });
}

void WebSocketStream::SetLimits(std::chrono::milliseconds handshake, std::chrono::milliseconds silence,
                                size_t largestMessage) {
    _data->stream.set_option(websocket::stream_base::timeout{handshake, silence, true});
    _data->stream.read_message_max(largestMessage);
}

void WebSocketStream::Read(std::function<void(std::error_code, std::string, bool)> done) {
    _data->stream.async_read_some(_data->buffer, 64 << 10, [=, this](Code code, size_t) {
        std::string piece = beast::buffers_to_string(_data->buffer.data());
        _data->buffer.clear();
        done(code, std::move(piece), _data->stream.is_message_done());
    });
}

void WebSocketStream::Write(const std::string& text, Done done) {
    _data->stream.text(true);
    _data->stream.async_write(asio::buffer(text), [=](Code code, size_t) { done(code); });
}

void WebSocketStream::Close(uint16_t status, const std::string& reason, Done done) {
    websocket::close_reason why(status);
    why.reason.assign(reason.substr(0, why.reason.max_size()));
    _data->stream.async_close(why, std::move(done));
}

void WebSocketStream::Drop() {
    Code ignored;
    _data->resolver.cancel();
    _data->GetWire().plain.socket().close(ignored);
}

bool WebSocketStream::IsClosedByPeer(std::error_code code) {
    return code == std::error_code(Code(websocket::error::closed));
}
bool WebSocketStream::IsTimeout(std::error_code code) {
    return code == std::error_code(Code(beast::error::timeout));
}

}  // namespace Engine
