#include "servers/players/WebSocketServer.h"

#include <atomic>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <deque>
#include <list>
#include <thread>

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "servers/Limits.h"

namespace Servers {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using Code = boost::system::error_code;
using namespace std::chrono_literals;

/// For the encryption and the first request, and for saying goodbye.
constexpr auto kOpening = 10s;
constexpr std::size_t kLargestRequest = 8 << 10;
/// A client has one part in so many of the thread's time.
constexpr int kShares = 20;

std::string TypeOf(const std::filesystem::path& file) {
    if (file.extension() == ".png") return "image/png";
    if (file.extension() == ".jpg") return "image/jpeg";
    return "text/html; charset=utf-8";
}

}  // namespace

/// What the thread works on.
struct WebSocketServer::Network {
    Network(Settings given, Handler& givenHandler)
        : settings(std::move(given)), handler(givenHandler), acceptor(context) {
        try {
            if (!settings.certificate.empty()) {
                tls.emplace(asio::ssl::context::tls_server);
                tls->set_options(asio::ssl::context::no_tlsv1 | asio::ssl::context::no_tlsv1_1);
                tls->use_certificate_chain_file(settings.certificate);
                tls->use_private_key_file(settings.key, asio::ssl::context::pem);
            }
            const tcp::endpoint address =
                *tcp::resolver(context).resolve(settings.host, std::to_string(settings.port)).begin();
            acceptor.open(address.protocol());
            acceptor.set_option(tcp::acceptor::reuse_address(true));
            acceptor.bind(address);
            acceptor.listen();
            port = acceptor.local_endpoint().port();
        } catch (const boost::system::system_error& error) {
            throw Engine::InvalidOperationError("the players' service cannot listen at " + settings.host +
                                                ":" + std::to_string(settings.port) + ": " +
                                                error.code().message());
        }
    }

    ~Network() { clients.clear(); }  // their sockets need the context

    void Accept();
    /// Makes a place for a newcomer, if he may have one.
    bool HasPlaceFor(const std::string& network);
    void Forget(ClientId client) {
        if (clients.erase(client)) Engine::Guard("the end of a client", [&] { handler.OnClosed(client); });
    }

    const Settings settings;
    Handler& handler;
    int port = 0;
    std::list<Connection*> connections;  // all of them, oldest first
    asio::io_context context{1};
    std::optional<asio::ssl::context> tls;
    tcp::acceptor acceptor;
    std::thread thread;
    std::map<ClientId, std::shared_ptr<Connection>> clients;  // those that speak websocket
    ClientId lastClient = 0;
};

class WebSocketServer::Connection {
  public:
    Connection(Network& network, std::string from) : _network(network), _from(std::move(from)) {
        _network.connections.push_back(this);
    }
    virtual ~Connection() { GiveUpPlace(); }

    const std::string& From() const { return _from; }
    void GiveUpPlace() { _network.connections.remove(this); }
    /// At once, without a goodbye.
    virtual void Drop() = 0;
    virtual void Start() = 0;
    virtual void Send(std::string text) = 0;
    virtual void Close() = 0;

  protected:
    Network& _network;

  private:
    const std::string _from;  // network
};

bool WebSocketServer::Network::HasPlaceFor(const std::string& network) {
    if (int(connections.size()) < settings.mostClients) return true;
    std::vector<std::string> networks;
    for (const Connection* const connection : connections) networks.push_back(connection->From());
    const auto surplus = FindSurplus(networks, network);
    if (!surplus) return false;
    Connection* const dropped = *std::next(connections.begin(), std::ptrdiff_t(*surplus));
    dropped->GiveUpPlace();
    dropped->Drop();
    return true;
}

namespace {

/// Over TCP, or over TLS over TCP. Every pending operation holds a reference; with the last one it ends.
template <class Stream>
class ConnectionOver final : public WebSocketServer::Connection,
                             public std::enable_shared_from_this<ConnectionOver<Stream>> {
  public:
    template <class... Given>
    ConnectionOver(WebSocketServer::Network& network, std::string from, tcp::socket socket, Given&... given)
        : Connection(network, std::move(from)), _stream(std::move(socket), given...) {}

    void Start() override {
        beast::get_lowest_layer(_stream).expires_after(kOpening);
        if constexpr (IsPlain) {
            ReadRequest();
        } else {
            _stream.next_layer().async_handshake(asio::ssl::stream_base::server,
                                                 [self = this->shared_from_this()](Code code) {
                                                     if (!code) self->ReadRequest();
                                                 });
        }
    }

    void Send(std::string text) override {
        _unsent += text.size();
        if (_unsent > _network.settings.mostUnsent) return Disconnect();
        _outgoing.push_back(std::move(text));
        if (_outgoing.size() == 1) Write();
    }

    void Close() override {
        if (std::exchange(_isClosing, true)) return;
        if (_outgoing.empty()) SayGoodbye();
    }

    void Drop() override {
        Disconnect();
        _network.Forget(_client);
    }

  private:
    static constexpr bool IsPlain = std::is_same_v<Stream, beast::tcp_stream>;

    void ReadRequest() {
        _request.emplace();
        _request->header_limit(kLargestRequest);
        _request->body_limit(kLargestRequest);
        http::async_read(_stream.next_layer(), _buffer, *_request,
                         [self = this->shared_from_this()](Code code, std::size_t) {
                             if (!code) self->Answer(self->_request->release());
                         });
    }

    void Answer(http::request<http::string_body> request) {
        _request.reset();
        _buffer.clear();
        if (!websocket::is_upgrade(request)) return AnswerWithFile(request);
        const auto host = request[http::field::host];
        _address = (IsPlain ? "http://" : "https://") + std::string(host);

        beast::get_lowest_layer(_stream).expires_never();  // from here on it has limits of its own
        _stream.set_option(websocket::stream_base::timeout{kOpening, _network.settings.silence, true});
        _stream.read_message_max(_network.settings.largestFrame);
        _stream.async_accept(request, [self = this->shared_from_this()](Code code) {
            if (!code) self->Open();
        });
    }

    void AnswerWithFile(const http::request<http::string_body>& request) {
        const auto& files = _network.settings.files;
        const auto file = files.find(std::string(request.target()));
        const auto content = file == files.end() || request.method() != http::verb::get
                                 ? std::nullopt
                                 : Engine::ReadFile(file->second);
        auto response = std::make_shared<http::response<http::string_body>>(
            content ? http::status::ok : http::status::not_found, request.version());
        if (content) {
            response->set(http::field::content_type, TypeOf(file->second));
            response->body().assign(content->begin(), content->end());
        }
        response->keep_alive(false);
        response->prepare_payload();
        http::async_write(_stream.next_layer(), *response,
                          [self = this->shared_from_this(), response](Code, std::size_t) { self->Drop(); });
    }

    void Open() {
        _client = ++_network.lastClient;
        _network.clients[_client] = this->shared_from_this();
        _stream.text(true);
        Handle([this] { _network.handler.OnOpened(_client, _address, From()); });
        Read();
    }

    void Read() {
        _stream.async_read(_buffer, [self = this->shared_from_this()](Code code, std::size_t) {
            if (code) return self->Drop();
            std::string text = beast::buffers_to_string(self->_buffer.data());
            self->_buffer.consume(self->_buffer.size());
            if (!self->_isClosing) {
                self->_toll.ChargeFor([&] {
                    self->Handle([&] { self->_network.handler.OnText(self->_client, std::move(text)); });
                });
            }
            if (self->IsOpen()) self->ReadWhenPaid();
        });
    }

    void ReadWhenPaid() {
        if (_toll.PaidAt() <= Toll::Clock::now()) return Read();
        _pause.expires_at(_toll.PaidAt());
        _pause.async_wait([self = this->shared_from_this()](Code) {
            if (self->IsOpen()) self->Read();
        });
    }

    void Write() {
        _stream.async_write(asio::buffer(_outgoing.front()),
                            [self = this->shared_from_this()](Code code, std::size_t) {
                                if (code) return self->Drop();
                                self->_unsent -= self->_outgoing.front().size();
                                self->_outgoing.pop_front();
                                if (!self->_outgoing.empty()) {
                                    self->Write();
                                } else if (self->_isClosing) {
                                    self->SayGoodbye();
                                }
                            });
    }

    void SayGoodbye() {
        _stream.async_close(websocket::close_code::normal,
                            [self = this->shared_from_this()](Code) { self->Drop(); });
    }

    bool IsOpen() const { return _network.clients.contains(_client); }

    void Handle(const std::function<void()>& call) {
        if (!Engine::Guard("a client of the players' service", call)) Drop();
    }

    /// The read that waits, or the next one, fails then.
    void Disconnect() {
        Code ignored;
        beast::get_lowest_layer(_stream).socket().close(ignored);
    }

    websocket::stream<Stream> _stream;
    beast::flat_buffer _buffer;
    std::optional<http::request_parser<http::string_body>> _request;
    std::string _address;
    WebSocketServer::ClientId _client = 0;
    std::deque<std::string> _outgoing;
    std::size_t _unsent = 0;
    bool _isClosing = false;
    Toll _toll{kShares};
    asio::steady_timer _pause{_network.context};
};

}  // namespace

void WebSocketServer::Network::Accept() {
    acceptor.async_accept([this](Code code, tcp::socket socket) {
        if (code == asio::error::operation_aborted) return;
        Code ignored;
        const auto from = code ? tcp::endpoint() : socket.remote_endpoint(ignored);
        const std::string network = NetworkOf(from.address().to_string());
        if (!code && !ignored && HasPlaceFor(network)) {
            socket.set_option(tcp::no_delay(true), ignored);
            std::shared_ptr<Connection> connection;
            if (tls) {
                connection = std::make_shared<ConnectionOver<beast::ssl_stream<beast::tcp_stream>>>(
                    *this, network, std::move(socket), *tls);
            } else {
                connection =
                    std::make_shared<ConnectionOver<beast::tcp_stream>>(*this, network, std::move(socket));
            }
            connection->Start();
        }
        if (!code) return Accept();
        // Without a free file handle the next attempt would fail at once.
        auto pause = std::make_shared<asio::steady_timer>(context, 100ms);
        pause->async_wait([this, pause](Code) { Accept(); });
    });
}

WebSocketServer::WebSocketServer(Settings settings, Handler& handler)
    : _network(std::make_shared<Network>(std::move(settings), handler)) {}

WebSocketServer::~WebSocketServer() {
    Stop();
}

int WebSocketServer::Port() const {
    return _network->port;
}

void WebSocketServer::Start() {
    _network->Accept();
    _network->thread = std::thread([network = _network.get()] { network->context.run(); });
}

void WebSocketServer::Stop() {
    _network->context.stop();
    if (_network->thread.joinable()) _network->thread.join();
}

void WebSocketServer::Post(std::function<void()> work) {
    asio::post(_network->context, [work = std::move(work)] { Engine::Guard("the players' service", work); });
}

void WebSocketServer::PostLater(std::chrono::milliseconds delay, std::function<void()> work) {
    auto timer = std::make_shared<asio::steady_timer>(_network->context, delay);
    timer->async_wait([timer, work = std::move(work)](Code code) {
        if (!code) Engine::Guard("the players' service", work);
    });
}

void WebSocketServer::Send(ClientId client, std::string text) {
    const auto found = _network->clients.find(client);
    if (found != _network->clients.end()) std::shared_ptr(found->second)->Send(std::move(text));
}

void WebSocketServer::Close(ClientId client) {
    const auto found = _network->clients.find(client);
    if (found != _network->clients.end()) std::shared_ptr(found->second)->Close();
}

}  // namespace Servers
