#include "servers/players/WebSocketServer.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <deque>
#include <list>
#include <thread>

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/system/WebSocketStream.h"
#include "servers/Limits.h"

namespace Servers {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using Engine::WebSocketStream;
using Code = std::error_code;
using namespace std::chrono_literals;

/// For the encryption and the first request, and for saying goodbye.
constexpr auto Opening = 10s;
constexpr std::size_t LargestRequest = 8 << 10;
constexpr std::uint16_t NormalEnd = 1000;
/// A client has one part in so many of the thread's time, and all of his network together one in fewer.
constexpr int Shares = 20;
constexpr int NetworkShares = 4;
/// Who leaves so much unread is not asked for more until he has taken some of it.
constexpr std::size_t MuchUnsent = 512 << 10;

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
                Use(settings.certificate, [&] { tls->use_certificate_chain_file(settings.certificate); });
                Use(settings.key, [&] { tls->use_private_key_file(settings.key, asio::ssl::context::pem); });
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

    /// Names the file when it cannot be used.
    template <class Load>
    static void Use(const std::filesystem::path& file, Load load) {
        try {
            load();
        } catch (const boost::system::system_error& error) {
            throw Engine::InvalidOperationError("the players' service cannot use " + file.string() + ": " +
                                                error.code().message());
        }
    }

    void Accept();
    /// Makes a place for a newcomer, if he may have one.
    bool HasPlaceFor(const std::string& network);
    std::shared_ptr<Toll> TollOf(const std::string& network) const;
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

/// Every pending operation holds a reference; with the last one it ends.
class WebSocketServer::Connection : public std::enable_shared_from_this<Connection> {
  public:
    /// `from` is the client's network.
    Connection(Network& network, std::string from, tcp::socket socket)
        : _network(network),
          _from(std::move(from)),
          _networkToll(network.TollOf(_from)),
          _stream(network.context, network.tls ? &*network.tls : nullptr) {
        _stream.Adopt(socket.release());
        _network.connections.push_back(this);
    }
    ~Connection() { GiveUpPlace(); }

    const std::string& From() const { return _from; }
    const std::shared_ptr<Toll>& NetworkToll() const { return _networkToll; }
    void GiveUpPlace() { _network.connections.remove(this); }

    void Start() {
        _stream.ReadRequest(Opening, LargestRequest,
                            [self = shared_from_this()](Code code, const WebSocketStream::Request& request) {
                                if (!code) self->Answer(request);
                            });
    }

    void Send(std::string text) {
        _unsent += text.size();
        if (_unsent > _network.settings.mostUnsent) return _stream.Drop();
        _outgoing.push_back(std::move(text));
        if (_outgoing.size() == 1) Write();
    }

    void Close() {
        if (std::exchange(_isClosing, true)) return;
        if (_outgoing.empty()) SayGoodbye();
    }

    /// At once, without a goodbye.
    void Drop() {
        _stream.Drop();
        _network.Forget(_client);
    }

  private:
    void Answer(const WebSocketStream::Request& request) {
        if (!request.wantsWebSocket) return AnswerWithFile(request);
        _address = (_network.tls ? "https://" : "http://") + request.host;
        _stream.SetLimits(Opening, _network.settings.silence, _network.settings.largestFrame);
        _stream.Accept([self = shared_from_this()](Code code) {
            if (!code) self->Open();
        });
    }

    void AnswerWithFile(const WebSocketStream::Request& request) {
        const auto& files = _network.settings.files;
        const auto file = files.find(request.target);
        std::optional<std::string> content;
        if (file != files.end() && request.isGet) {
            if (const auto bytes = Engine::ReadFile(file->second))
                content.emplace(bytes->begin(), bytes->end());
        }
        _stream.Answer(content ? TypeOf(file->second) : "", std::move(content),
                       [self = shared_from_this()](Code) { self->Drop(); });
    }

    void Open() {
        _client = ++_network.lastClient;
        _network.clients[_client] = shared_from_this();
        Handle([this] { _network.handler.OnOpened(_client, _address, From()); });
        Read();
    }

    void Read() {
        _stream.Read([self = shared_from_this()](Code code, const std::string& piece, bool endsFrame) {
            if (code) return self->Drop();
            self->_incoming += piece;
            if (!endsFrame) return self->Read();
            std::string text = std::exchange(self->_incoming, {});
            if (!self->_isClosing) {
                self->_networkToll->ChargeFor([&] {
                    self->_toll.ChargeFor([&] {
                        self->Handle([&] { self->_network.handler.OnText(self->_client, std::move(text)); });
                    });
                });
            }
            if (self->IsOpen()) self->ReadWhenPaid();
        });
    }

    void ReadWhenPaid() {
        const auto now = Toll::Clock::now();
        auto next = std::max(_toll.PaidAt(), _networkToll->PaidAt());
        if (_unsent > MuchUnsent) next = std::max(next, now + 100ms);
        if (next <= now) return Read();
        _pause.expires_at(next);
        _pause.async_wait([self = shared_from_this()](Code) {
            if (self->IsOpen()) self->ReadWhenPaid();
        });
    }

    void Write() {
        _stream.Write(_outgoing.front(), [self = shared_from_this()](Code code) {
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
        _stream.Close(NormalEnd, "", [self = shared_from_this()](Code) { self->Drop(); });
    }

    bool IsOpen() const { return _network.clients.contains(_client); }

    void Handle(const std::function<void()>& call) {
        if (!Engine::Guard("a client of the players' service", call)) Drop();
    }

    Network& _network;
    const std::string _from;
    const std::shared_ptr<Toll> _networkToll;  // of all connections from there
    WebSocketStream _stream;
    std::string _address;
    WebSocketServer::ClientId _client = 0;
    std::string _incoming;
    std::deque<std::string> _outgoing;
    std::size_t _unsent = 0;
    bool _isClosing = false;
    Toll _toll{Shares};
    asio::steady_timer _pause{_network.context};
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

std::shared_ptr<Toll> WebSocketServer::Network::TollOf(const std::string& network) const {
    const auto other = std::ranges::find(connections, network, &Connection::From);
    return other == connections.end() ? std::make_shared<Toll>(NetworkShares) : (*other)->NetworkToll();
}

void WebSocketServer::Network::Accept() {
    acceptor.async_accept([this](boost::system::error_code code, tcp::socket socket) {
        if (code == asio::error::operation_aborted) return;
        boost::system::error_code ignored;
        const auto from = code ? tcp::endpoint() : socket.remote_endpoint(ignored);
        const std::string network = NetworkOf(from.address().to_string());
        if (!code && !ignored && HasPlaceFor(network)) {
            socket.set_option(tcp::no_delay(true), ignored);
            std::make_shared<Connection>(*this, network, std::move(socket))->Start();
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
