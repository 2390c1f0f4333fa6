#include <openssl/ssl.h>

#include <cstdlib>
#include <filesystem>
#include <random>

#include "Measure.h"
#include "RoomPlayers.h"
#include "engine/runtime/Guid.h"
#include "realtime/Server.h"
#include "servers/Floods.h"
#include "servers/backend/Intruders.h"
#include "servers/players/PlayerServer.h"
#include "servers/players/TestPlayer.h"
#include "servers/store/Store.h"

/// How long players wait for the services while one of them is flooded.

namespace {

using namespace Servers;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

/// All three services. The player service is encrypted, as on the internet.
struct Services {
    Services() {
        std::filesystem::create_directories(folder);
        const std::string command =
            "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=game -addext "
            "subjectAltName=DNS:localhost -keyout " +
            Key() + " -out " + Certificate() + " 2> /dev/null";
        if (std::system(command.c_str()) != 0) throw std::runtime_error("cannot create a certificate");
        setenv("SSL_CERT_FILE", Certificate().c_str(), 1);
        players = std::make_unique<PlayerServer>(
            store, PlayerServer::Settings{.port = 0,
                                          .certificate = Certificate(),
                                          .key = Key(),
                                          .isInRoom = [this](const std::string& room, AccountId player) {
                                              return rooms.HasPlayer(room, std::to_string(player));
                                          }});
    }
    ~Services() {
        players.reset();
        std::filesystem::remove_all(folder);
    }
    std::string Certificate() const { return folder / "certificate"; }
    std::string Key() const { return folder / "key"; }
    std::string Address() const { return "wss://localhost:" + std::to_string(players->Port()) + "/"; }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store{folder / "players.sqlite"};
    const Realtime::Server rooms{{.port = 0}};
    std::unique_ptr<PlayerServer> players;
    const BackendServer backend{store, {.port = 0}};
};

double MillisecondsOf(const std::function<void()>& work) {
    const auto start = Clock::now();
    work();
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

void Meet(int port, int number) {
    Realtime::Testing::RoomPlayers pair(std::uint16_t(port), "meeting " + std::to_string(number),
                                        Realtime::Texts(2));
    const auto start = Clock::now();
    while (!pair.IsComplete()) {
        if (Clock::now() - start > 20s) throw std::runtime_error("the players cannot enter a room");
        std::this_thread::sleep_for(1ms);
        pair.Serve([] {});
    }
}

/// Returns the longest wait of any player, for anything that is needed between starting the game and entering
/// a match.
double LongestWait(const Services& services) {
    constexpr int most = 100;  // a player whose goodbye is lost takes one of the rooms' 500 places for 8 s
    double players = 0, backend = 0, rooms = 0;
    const auto end = Clock::now() + 5s;
    for (int i = 0; i < 5 || (i < most && Clock::now() < end); ++i) {
        const std::string name = "player" + std::to_string(i);
        players =
            std::max(players, MillisecondsOf([&] {
                         TestPlayer::SignedIn(services.Address(), name)->Ask({{"kind", "conversations"}});
                     }));
        backend = std::max(backend, MillisecondsOf([&] {
                               Wire wire(services.backend);
                               wire.SignIn(name + "\npassword");
                               wire.Call("PlayerRemoteService", "getPlayer");
                           }));
        rooms = std::max(rooms, MillisecondsOf([&] { Meet(services.rooms.Port(), i); }));
    }
    return std::max({players, backend, rooms});
}

const Measure quiet("services: longest wait without an attack",
                    [] { return Result{.value = LongestWait(Services()), .unit = "ms", .limit = 1000}; });

const Measure backend("services: longest wait, greedy backend clients", [] {
    const Services services;
    std::vector<std::unique_ptr<BackendIntruders>> intruders;
    for (int i = 0; i < 6; ++i) {
        intruders.push_back(std::make_unique<BackendIntruders>(BackendIntruders::Settings{
            .from = "127.0.0." + std::to_string(i + 2), .port = services.backend.Port(), .count = 60}));
    }
    std::this_thread::sleep_for(2s);
    const double longest = LongestWait(services);
    int asked = 0;
    for (const auto& some : intruders) asked += some->Asked();
    if (asked < 100)
        throw std::runtime_error("the attackers sent only " + std::to_string(asked) + " requests");
    return Result{.value = longest, .unit = "ms", .limit = 1000};
});

/// Returns the datagram with which ENet starts a connection.
std::string ConnectionAttempt() {
    const int handle = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in here = AddressOf("127.0.0.1", 0);
    bind(handle, reinterpret_cast<const sockaddr*>(&here), sizeof(here));
    socklen_t size = sizeof(here);
    getsockname(handle, reinterpret_cast<sockaddr*>(&here), &size);
    Realtime::Host host;
    ENetAddress address{};
    enet_address_set_host(&address, "127.0.0.1");
    address.port = ntohs(here.sin_port);
    enet_host_connect(host.Get(), &address, 2, 0);
    host.Flush();
    std::string datagram(2000, 0);
    datagram.resize(size_t(recv(handle, datagram.data(), datagram.size(), 0)));
    close(handle);
    return datagram;
}

/// Returns the first message of a TLS handshake.
std::string EncryptionRequest() {
    const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> context(SSL_CTX_new(TLS_client_method()),
                                                               SSL_CTX_free);
    const std::unique_ptr<SSL, void (*)(SSL*)> client(SSL_new(context.get()), SSL_free);
    BIO* const sent = BIO_new(BIO_s_mem());
    SSL_set_bio(client.get(), BIO_new(BIO_s_mem()), sent);
    SSL_connect(client.get());
    char* bytes = nullptr;
    const long size = BIO_get_mem_data(sent, &bytes);
    return {bytes, size_t(size)};
}

/// Measures the longest wait while three networks each do what `make` returns, `perSecond` times a second.
template <class Make>
Result MeasureDuringFlood(int perSecond, Make make) {
    const Services services;
    std::vector<std::unique_ptr<Flood>> floods;
    for (int i = 2; i < 5; ++i) {
        floods.push_back(std::make_unique<Flood>(perSecond, make(services, "127.0.0." + std::to_string(i))));
    }
    std::this_thread::sleep_for(2s);
    const double longest = LongestWait(services);
    for (const auto& flood : floods) {
        if (flood->Done() < perSecond) throw std::runtime_error("the flood was too slow");
    }
    return {.value = longest, .unit = "ms", .limit = 1000};
}

const Measure attempts("services: longest wait, room connection flood", [] {
    return MeasureDuringFlood(50'000, [](const Services& services, const std::string& from) {
        return DatagramSender(from, services.rooms.Port(), {ConnectionAttempt()});
    });
});
const Measure nonsense("services: longest wait, random datagrams", [] {
    std::vector<std::string> datagrams;
    std::minstd_rand random(7);
    for (int i = 0; i < 1000; ++i) {
        std::string& datagram = datagrams.emplace_back(10 + random() % 100, 0);
        for (char& byte : datagram) byte = char(random());
        datagram[0] = char(i % 2 ? 0x80 : 0x8F);  // to a low peer number, which may exist, or a high one
    }
    return MeasureDuringFlood(50'000, [&](const Services& services, const std::string& from) {
        return DatagramSender(from, services.rooms.Port(), datagrams);
    });
});
const Measure encryption("services: longest wait, unfinished handshakes", [] {
    return MeasureDuringFlood(1000, [](const Services& services, const std::string& from) {
        return TcpConnector(from, services.players->Port(), EncryptionRequest(), 300);
    });
});
const Measure knocks("services: longest wait, player service flooded", [] {
    return MeasureDuringFlood(5000, [](const Services& services, const std::string& from) {
        return TcpConnector(from, services.players->Port(), "GET /", 300);
    });
});
const Measure backendKnocks("services: longest wait, backend flooded", [] {
    return MeasureDuringFlood(5000, [](const Services& services, const std::string& from) {
        return TcpConnector(from, services.backend.Port(), "x", 300);
    });
});

}  // namespace
