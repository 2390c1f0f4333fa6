#include "servers/players/WebSocketServer.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <cerrno>
#include <deque>
#include <fstream>
#include <list>
#include <thread>

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/system/WebSocketStream.h"
#include "realtime/sharing/Gate.h"
#include "realtime/sharing/Networks.h"
#include "realtime/sharing/Turns.h"

namespace Servers {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using Engine::WebSocketStream;
using Realtime::Guest;
using Realtime::Holders;
using Code = std::error_code;
using namespace std::chrono_literals;

/// Time limit for the encryption and the first request, and for closing.
constexpr auto HandshakeLimit = 10s;
/// After this time, the certificate's file is read again.
constexpr auto CertificateUse = 1h;
constexpr std::size_t LargestRequest = 8 << 10;
constexpr std::uint16_t NormalEnd = 1000;
/// How many connections are accepted at a time.
constexpr int MaxAccepted = 64;
/// While more than this is waiting to be sent to a client, nothing further is read from it.
constexpr std::size_t UnsentHighWaterMark = 512 << 10;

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
            if (!settings.certificate.empty()) ReadCertificate();
            const tcp::endpoint address =
                *tcp::resolver(context)
                     .resolve(tcp::v4(), settings.host, std::to_string(settings.port))
                     .begin();
            acceptor.open(address.protocol());
            acceptor.set_option(tcp::acceptor::reuse_address(true));
            acceptor.bind(address);
            acceptor.listen();
            acceptor.non_blocking(true);
            gate.emplace(acceptor.native_handle(), Realtime::Gate::Kind::Stream, settings.maxClients);
            port = acceptor.local_endpoint().port();
        } catch (const boost::system::system_error& error) {
            throw Engine::InvalidOperationError("the player service cannot listen at " + settings.host + ":" +
                                                std::to_string(settings.port) + ": " +
                                                error.code().message());
        }
    }
    ~Network() {
        // The connections' sockets need the context, and ending them may add more work.
        clients.clear();
        while (!turns.IsEmpty()) turns.Take();
    }

    void ReadCertificate() {
        certificateRead = std::chrono::steady_clock::now();
        asio::ssl::context next(asio::ssl::context::tls_server);
        next.set_options(asio::ssl::context::no_tlsv1 | asio::ssl::context::no_tlsv1_1);
        // Only ask for the key's password at the start. Later, everybody would wait while somebody types it.
        if (tls) next.set_password_callback([](auto, auto) { return ""; });
        Use(settings.certificate, [&] { next.use_certificate_chain_file(settings.certificate); });
        Use(settings.key, [&] { next.use_private_key_file(settings.key, asio::ssl::context::pem); });
        tls = std::move(next);
    }

    /// Names the file in the error if it cannot be used.
    template <class Load>
    static void Use(const std::filesystem::path& file, Load load) {
        std::string reason;
        try {
            if (std::ifstream(file)) return load();
            reason = std::generic_category().message(errno);
        } catch (const boost::system::system_error& error) {
            reason = error.code().message();
        }
        throw Engine::InvalidOperationError("the player service cannot use " + file.string() + ": " + reason);
    }

    void Run();
    void Accept();
    void Admit(tcp::socket socket);
    /// Makes room for a new connection, if its network may have one.
    bool EnsureClientSlot(const std::string& network);
    /// Returns the connection that has to give way, or null.
    Connection* FindSurplus(const std::string& newcomer, bool isAboutBytes) const;
    void Forget(ClientId client) {
        if (clients.erase(client)) Engine::Guard("the end of a client", [&] { handler.OnClosed(client); });
    }

    const Settings settings;
    Handler& handler;
    int port = 0;
    std::list<Connection*> connections;  // all of them, oldest first
    std::uint64_t lastConnection = 0;
    std::size_t held = 0;  // bytes, by all connections; see Settings::maxHeld
    Realtime::Turns turns;
    asio::io_context context{1};
    std::optional<asio::ssl::context> tls;
    std::chrono::steady_clock::time_point certificateRead;
    tcp::acceptor acceptor;
    std::optional<Realtime::Gate> gate;  // of the acceptor
    std::thread thread;
    std::map<ClientId, std::shared_ptr<Connection>> clients;  // those that use websockets
    ClientId lastClient = 0;
};

/// Every pending operation holds a reference; the connection ends with the last one.
class WebSocketServer::Connection : public std::enable_shared_from_this<Connection> {
  public:
    Connection(Network& network, const std::string& from, tcp::socket socket)
        : _network(network),
          _guest{from, ++network.lastConnection},
          _stream(network.context, network.tls ? &*network.tls : nullptr,
                  [&network, guest = _guest](std::function<void()> work) {
                      network.turns.Add(guest, std::move(work));
                  }) {
        _stream.Adopt(socket.release());
        _network.connections.push_back(this);
    }
    ~Connection() { GiveUpPlace(); }

    const Guest& GetGuest() const { return _guest; }
    ClientId Client() const { return _client; }
    std::size_t Held() const { return _held; }
    void GiveUpPlace() {
        _network.held -= std::exchange(_held, 0);
        _hasPlace = false;
        _network.connections.remove(this);
    }

    void Start() {
        _stream.ReadRequest(HandshakeLimit, LargestRequest,
                            [self = shared_from_this()](Code code, const WebSocketStream::Request& request) {
                                if (!code) self->Answer(request);
                            });
    }

    void Send(std::string text) {
        _unsent += text.size();
        if (_unsent > _network.settings.maxUnsent) return _stream.Drop();
        Hold(text.size());
        _outgoing.push_back(std::move(text));
        // Write when it is the receiver's turn.
        if (_outgoing.size() == 1) {
            _network.turns.Add(_guest, [self = shared_from_this()] { self->Write(); });
        }
    }

    void Close() {
        if (std::exchange(_isClosing, true)) return;
        if (_outgoing.empty()) SayGoodbye();
    }

    /// Closes the connection immediately, without a closing handshake.
    void Drop() {
        _stream.Drop();
        _network.Forget(_client);
    }

  private:
    void Answer(const WebSocketStream::Request& request) {
        if (!request.wantsWebSocket) return AnswerWithFile(request);
        _address = (_network.tls ? "https://" : "http://") + request.host;
        _stream.SetLimits(HandshakeLimit, _network.settings.silence, _network.settings.largestFrame);
        _stream.Accept([self = shared_from_this()](Code code) {
            if (!code) self->Open();
        });
    }

    void AnswerWithFile(const WebSocketStream::Request& request) {
        const auto& files = _network.settings.files;
        const auto file = files.find(request.target);
        std::optional<std::string> content;
        if (file != files.end() && request.isGet) {
            // Reading also fails when too many files are open. The browser then gets "not found".
            Engine::Guard("a file for browsers", [&] {
                if (const auto bytes = Engine::ReadFile(file->second))
                    content.emplace(bytes->begin(), bytes->end());
            });
        }
        _stream.Answer(content ? TypeOf(file->second) : "", std::move(content),
                       [self = shared_from_this()](Code) { self->Drop(); });
    }

    void Open() {
        if (!_hasPlace) return Drop();
        _client = ++_network.lastClient;
        _network.clients[_client] = shared_from_this();
        Handle([this] { _network.handler.OnOpened(_client, _address, _guest.network); });
        Read();
    }

    void Read() {
        _stream.Read([self = shared_from_this()](Code code, const std::string& piece, bool endsFrame) {
            if (code) return self->Drop();
            self->_incoming += piece;
            self->Hold(piece.size());
            if (!endsFrame) return self->Read();
            std::string text = std::exchange(self->_incoming, {});
            self->LetGo(text.size());
            if (!self->_isClosing) {
                self->Handle([&] { self->_network.handler.OnText(self->_client, std::move(text)); });
            }
            if (!self->IsOpen()) return;
            self->_readsLater = self->_unsent > UnsentHighWaterMark;
            if (!self->_readsLater) self->Read();
        });
    }

    void Write() {
        _stream.Write(_outgoing.front(), [self = shared_from_this()](Code code) {
            if (code) return self->Drop();
            const std::size_t size = self->_outgoing.front().size();
            self->_unsent -= size;
            self->LetGo(size);
            self->_outgoing.pop_front();
            if (!self->_outgoing.empty()) {
                self->Write();
            } else if (self->_isClosing) {
                self->SayGoodbye();
            }
            if (self->_readsLater && self->_unsent <= UnsentHighWaterMark) {
                self->_readsLater = false;
                self->Read();
            }
        });
    }

    void SayGoodbye() {
        _stream.Close(NormalEnd, "", [self = shared_from_this()](Code) { self->Drop(); });
    }

    /// Counts memory as held. If all connections together hold too much, drops the one that has to give way.
    void Hold(std::size_t bytes) {
        if (!_hasPlace) return;
        _held += bytes;
        _network.held += bytes;
        if (_network.held <= _network.settings.maxHeld) return;
        if (Connection* const surplus = _network.FindSurplus({}, true)) {
            surplus->GiveUpPlace();
            surplus->_stream.Drop();
        }
    }
    void LetGo(std::size_t bytes) {
        if (!_hasPlace) return;
        _held -= bytes;
        _network.held -= bytes;
    }

    bool IsOpen() const { return _network.clients.contains(_client); }

    void Handle(const std::function<void()>& call) {
        if (!Engine::Guard("a client of the player service", call)) Drop();
    }

    Network& _network;
    const Guest _guest;
    WebSocketStream _stream;
    std::string _address;
    WebSocketServer::ClientId _client = 0;
    std::string _incoming;
    std::deque<std::string> _outgoing;
    std::size_t _unsent = 0, _held = 0;
    bool _hasPlace = true;
    bool _isClosing = false;
    bool _readsLater = false;
};

WebSocketServer::Connection* WebSocketServer::Network::FindSurplus(const std::string& newcomer,
                                                                   bool isAboutBytes) const {
    Holders<Connection> holders;
    for (Connection* const connection : connections) {
        const std::string& network = connection->GetGuest().network;
        if (isAboutBytes) {
            holders.Add(*connection, {network, -int(connection->Held()), connection->Held()});
        } else {
            const ClientId client = connection->Client();
            holders.Add(*connection, {network, client == 0 ? -1 : handler.PriorityOf(client)});
        }
    }
    return holders.TakeSurplus(newcomer);
}

bool WebSocketServer::Network::EnsureClientSlot(const std::string& network) {
    if (int(connections.size()) < settings.maxClients) return true;
    Connection* const surplus = FindSurplus(network, false);
    if (!surplus) return false;
    surplus->GiveUpPlace();
    surplus->Drop();
    return true;
}

void WebSocketServer::Network::Accept() {
    acceptor.async_wait(tcp::acceptor::wait_read, [this](boost::system::error_code code) {
        if (code == asio::error::operation_aborted) return;
        // Accept many connections at a time, so that nobody waits long behind a flood of them.
        for (int count = 0; !code && count < MaxAccepted; ++count) {
            tcp::socket socket = acceptor.accept(code);
            // Whatever goes wrong with one connection, let the next ones in.
            if (!code) Engine::Guard("a new connection", [&] { Admit(std::move(socket)); });
            if (code == asio::error::connection_aborted) code.clear();
        }
        // Accepting connections has its turn like everything else.
        if (!code || code == asio::error::would_block) return turns.Add({}, [this] { Accept(); });
        // Without a free file handle, the next attempt would fail immediately.
        auto pause = std::make_shared<asio::steady_timer>(context, 100ms);
        pause->async_wait([this, pause](Code) { Accept(); });
    });
}

void WebSocketServer::Network::Admit(tcp::socket socket) {
    boost::system::error_code code;
    const auto from = socket.remote_endpoint(code);
    const std::string network = Realtime::NetworkOf(from.address().to_string());
    if (code) return;  // already disconnected
    if (!gate->Admits(network) || !EnsureClientSlot(network)) return;
    socket.set_option(tcp::no_delay(true), code);
    // Certificates are renewed every few months, while players are connected.
    if (tls && std::chrono::steady_clock::now() - certificateRead > CertificateUse) {
        Engine::Guard("renewing the certificate", [&] { ReadCertificate(); });
    }
    std::make_shared<Connection>(*this, network, std::move(socket))->Start();
}

void WebSocketServer::Network::Run() {
    const auto stay = asio::make_work_guard(context);
    while (!context.stopped()) {
        Engine::Guard("the player service", [this] {
            if (turns.IsEmpty()) context.run_one();
            context.poll();  // connections that have become ready get in line
            if (!turns.IsEmpty()) turns.RunNext();
        });
    }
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
    _network->thread = std::thread([network = _network.get()] { network->Run(); });
}

void WebSocketServer::Stop() {
    _network->context.stop();
    if (_network->thread.joinable()) _network->thread.join();
}

void WebSocketServer::Post(std::function<void()> work) {
    asio::post(_network->context, [work = std::move(work)] { Engine::Guard("the player service", work); });
}

void WebSocketServer::PostLater(std::chrono::milliseconds delay, std::function<void()> work) {
    auto timer = std::make_shared<asio::steady_timer>(_network->context, delay);
    timer->async_wait([timer, work = std::move(work)](Code code) {
        if (!code) Engine::Guard("the player service", work);
    });
}

void WebSocketServer::Post(ClientId client, std::function<void()> work) {
    Post([network = _network.get(), client, work = std::move(work)] {
        const auto found = network->clients.find(client);
        if (found == network->clients.end()) return;
        network->turns.Add(found->second->GetGuest(), [network, client, work] {
            if (network->clients.contains(client)) Engine::Guard("a client of the player service", work);
        });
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
