#include <arpa/inet.h>
#include <sys/socket.h>

#include <atomic>
#include <filesystem>
#include <thread>

#include "Measure.h"
#include "RoomPlayers.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/TcpSocket.h"
#include "protocol/backend/Common.pb.h"
#include "protocol/backend/Statistics.pb.h"
#include "realtime/Server.h"
#include "servers/backend/BackendServer.h"
#include "servers/players/PlayerServer.h"
#include "servers/players/TestPlayer.h"
#include "servers/store/Store.h"
#include "tarnwick/backend/client/remote/HandshakeRemoteService.h"
#include "tarnwick/backend/client/remote/PlayerStatsRemoteService.h"
#include "tarnwick/backend/client/remote/TestAuthRemoteService.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

/// How quickly the services respond when there are many players or accounts, or when a modified client does
/// its worst.

namespace {

using namespace Servers;
namespace Protobuf = Vornhelm::Brannic::Protobuf;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

class Folder {
  public:
    ~Folder() { std::filesystem::remove_all(_path); }
    std::filesystem::path File() const { return _path / "players.sqlite"; }

  private:
    const std::filesystem::path _path = std::filesystem::temp_directory_path() / Engine::NewGuid();
};

std::string AddressOf(const PlayerServer& server) {
    return "ws://127.0.0.1:" + std::to_string(server.Port()) + "/";
}

/// Calls `work` with each number below `count`, on several threads.
void ForEach(int count, const std::function<void(int)>& work) {
    std::atomic<int> next = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 16; ++i) {
        threads.emplace_back([&] {
            for (int number = next++; number < count; number = next++) work(number);
        });
    }
    for (std::thread& thread : threads) thread.join();
}

std::string TokenOf(int number) {
    return "player" + std::to_string(number);
}

/// One player in ten has an account with a name of their own choice. The others use their device's account.
std::string PasswordOf(int number) {
    return number % 10 == 0 ? "password" : "0f8fad5b-d9cb-469f-a165-70867728950e";
}

const Measure restart("player service: 300 sign-ins after a restart", [] {
    const Folder folder;
    {
        Store before(folder.File());
        ForEach(300, [&](int i) { before.Accounts().SignIn(TokenOf(i) + "\n" + PasswordOf(i)); });
    }
    Store store(folder.File());
    const PlayerServer server(store, {.port = 0});
    std::vector<std::unique_ptr<TestPlayer>> players(300);
    const auto start = Clock::now();
    // Send all requests before waiting for the first answer.
    for (int i = 0; i < 300; ++i) {
        players[size_t(i)] = std::make_unique<TestPlayer>(AddressOf(server), TokenOf(i));
        static_cast<void>(players[size_t(i)]->socket.SendAsync(TokenOf(i) + "\n" + PasswordOf(i)));
    }
    for (const auto& player : players) player->Next("main_profile");
    return Result{.value = std::chrono::duration<double, std::milli>(Clock::now() - start).count(),
                  .unit = "ms",
                  .limit = 5000};
});

/// A websocket from 127.0.0.2: the game's own client cannot choose its address.
class Stranger {
  public:
    explicit Stranger(int port) {
        const auto at = [](const char* host, int number) {
            return sockaddr_in{.sin_family = AF_INET,
                               .sin_port = htons(std::uint16_t(number)),
                               .sin_addr = {inet_addr(host)},
                               .sin_zero = {}};
        };
        const sockaddr_in home = at("127.0.0.2", 0), service = at("127.0.0.1", port);
        const int handle = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        _socket = std::make_unique<Engine::TcpSocket>(handle);
        if (bind(handle, reinterpret_cast<const sockaddr*>(&home), sizeof(home)) != 0 ||
            connect(handle, reinterpret_cast<const sockaddr*>(&service), sizeof(service)) != 0) {
            throw Engine::SocketError("cannot connect");
        }
        const std::string hello =
            "GET / HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
            "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n";
        _socket->Write(hello.data(), hello.size());
        for (std::string answer; !answer.ends_with("\r\n\r\n");) answer += Read();
    }

    /// Sends a short text and waits for the answer, a single digit.
    void Ask(const std::string& text) {
        const std::string frame = std::string("\x81") + char(0x80 | text.size()) + std::string(4, 0) + text;
        _socket->Write(frame.data(), frame.size());
        if (Read() == char(0x88)) throw Engine::SocketError("closed");
        Read();
        Read();
    }

  private:
    char Read() {
        char byte = 0;
        if (_socket->Read(&byte, 1) == 0) throw Engine::SocketError("closed");
        return byte;
    }

    std::unique_ptr<Engine::TcpSocket> _socket;
};

/// Guesses passwords as fast as the service accepts them.
void Guess(int port, const std::atomic<bool>& isEnding) {
    for (int number = 0; !isEnding;) {
        try {
            Stranger stranger(port);
            while (!isEnding) stranger.Ask("known\n" + std::to_string(number++));
        } catch (const Engine::SocketError&) {  // after five tries
        }
    }
}

const Measure guesses("sign-in: wait beside 100 password guessers", [] {
    const Folder folder;
    Store store(folder.File());
    const PlayerServer server(store, {.port = 0});
    TestPlayer::SignedIn(AddressOf(server), "known");
    std::atomic<bool> isEnding = false;
    std::vector<std::thread> hostile;
    for (int i = 0; i < 100; ++i) hostile.emplace_back([&] { Guess(server.Port(), isEnding); });
    double longest = 0;
    for (int i = 0; i < 20; ++i) {
        const auto start = Clock::now();
        TestPlayer::SignedIn(AddressOf(server), TokenOf(i));  // a new account: its password is hashed
        longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    isEnding = true;
    for (std::thread& thread : hostile) thread.join();
    return Result{.value = longest, .unit = "ms", .limit = 1000};
});

/// Sends the requests that cost the service most, as fast as possible without being disconnected.
void SendCostlyRequests(TestPlayer& player, const std::atomic<bool>& isEnding) {
    const std::vector<JsonMap> worst{
        {{"kind", "search"}, {"query", "a"}, {"page", 0}, {"size", 100}},
        {{"kind", "login"}, {"login", "worst\npassword"}},
        {{"kind", "conversations"}},
        {{"kind", "enterMatch"}, {"value", "fra%A"}},
        {{"kind", "setName"}, {"value", "Worst"}},
        {{"kind", "exchange"}},
        {{"kind", "setLobby"}, {"setting", "levels"}, {"value", JsonList(32, Json(std::string(64, 'x')))}},
        {{"kind", "send"}, {"id", "9999998"}, {"value", std::string(500, 'x')}},
    };
    for (size_t i = 0; !isEnding; ++i) {
        player.Send(worst[i % worst.size()]);
        std::this_thread::sleep_for(5ms);
    }
}

/// Changes statistics in the backend as fast as it accepts them. Each change is a write.
void SendCostlyUpdates(const BackendServer& server, const std::atomic<bool>& isEnding) {
    const auto connection = std::make_shared<Vornhelm::RpcSupport::RpcConnection>();
    connection->Connect("127.0.0.1", server.Port());
    const std::string session = Vornhelm::Brannic::TestAuthRemoteService(connection)
                                    .Auth("game", "1", Protobuf::Unknown, "worst\npassword");
    Vornhelm::Brannic::HandshakeRemoteService(connection).Handshake(session);
    const Vornhelm::Brannic::PlayerStatsRemoteService statistics(connection);
    std::vector<Protobuf::StatUpdate> updates(2);
    updates[0].set_name("level");
    updates[1].set_name("experience");
    while (!isEnding) statistics.StoreStats(updates, {});
    connection->Disconnect();
}

/// Matches of up to ten players, each of whom sends 15 snapshots per second.
class Matches {
  public:
    Matches(std::uint16_t port, const std::vector<std::unique_ptr<TestPlayer>>& players) {
        for (size_t first = 0; first < players.size(); first += 10) {
            Realtime::Texts ids;
            for (size_t i = first; i < std::min(first + 10, players.size()); ++i)
                ids.push_back(players[i]->id);
            auto& match = _matches.emplace_back(
                std::make_unique<Realtime::Testing::RoomPlayers>(port, std::to_string(first / 10), ids));
            for (; !match->IsComplete(); std::this_thread::sleep_for(1ms)) match->Serve([] {});
        }
        _thread = std::thread([this] {
            const auto pause = Clock::duration(1s) / (15 * _matches.size());
            auto next = Clock::now();
            for (size_t turn = 0; !_isEnding; std::this_thread::sleep_until(next += pause)) {
                auto& match = *_matches[turn++ % _matches.size()];
                for (size_t i = 0; i < match.PlayerCount(); ++i) match.Stream(i);
                match.Serve([] {});
            }
        });
    }
    ~Matches() {
        _isEnding = true;
        _thread.join();
    }

  private:
    std::vector<std::unique_ptr<Realtime::Testing::RoomPlayers>> _matches;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

const Measure crowd("499 players: longest wait beside an attacker", [] {
    const Folder folder;
    Store store(folder.File());
    Realtime::Server rooms({.port = 0});
    const PlayerServer server(store, {.port = 0, .isInRoom = [&](const std::string& room, AccountId player) {
                                          return rooms.HasPlayer(room, std::to_string(player));
                                      }});
    const BackendServer backend(store, {.port = 0});
    std::vector<std::unique_ptr<TestPlayer>> players(499);
    ForEach(499, [&](int i) { players[size_t(i)] = TestPlayer::SignedIn(AddressOf(server), TokenOf(i)); });
    const Matches matches(rooms.Port(), players);
    for (size_t i = 0; i < players.size(); ++i) {
        players[i]->Send({{"kind", "enterMatch"}, {"value", "fra%" + std::to_string(i / 10)}});
    }
    const auto last = TestPlayer::SignedIn(AddressOf(server), "worst");
    last->Ask({{"kind", "createLobby"}});
    {
        // Give the attacker as many items and friends as a player can have.
        const AccountId self = std::stoll(last->id);
        Transaction change(store);
        while (store.Items().Count(self) < 2000) store.Items().Add(self, 401);
        for (int i = 0; i < 199; ++i) {
            store.Relations().Ask(self, std::stoll(players[size_t(i)]->id));
            store.Relations().Ask(std::stoll(players[size_t(i)]->id), self);
        }
        change.Commit();
    }

    std::atomic<bool> isEnding = false;
    std::vector<std::thread> hostile;
    hostile.emplace_back([&] { SendCostlyRequests(*last, isEnding); });
    for (int i = 0; i < 4; ++i) hostile.emplace_back([&] { SendCostlyUpdates(backend, isEnding); });
    // Each player sends a request every two seconds.
    std::atomic<std::int64_t> longest = 0;
    const auto start = Clock::now();
    for (int round = 0; round < 5; ++round) {
        ForEach(499, [&](int i) {
            const auto asked = start + round * 2s + i * 4ms;
            std::this_thread::sleep_until(asked);
            TestPlayer& player = *players[size_t(i)];
            switch ((i + round) % 4) {
                case 0:
                    player.Send({{"kind", "matchChat"}, {"value", "go"}, {"team", 0}});
                    while (TestPlayer::Field(player.Next("game_chat"), "id").AsText() != player.id) {
                    }
                    break;
                case 1:
                    player.Ask(
                        {{"kind", "send"}, {"id", players[size_t(i + 1) % 499]->id}, {"value", "hello"}});
                    break;
                case 2:
                    player.Ask({{"kind", "buyItem"}, {"item", 401}, {"count", 1}});
                    break;
                default:
                    player.Ask({{"kind", "conversations"}});
            }
            const std::int64_t waited = (Clock::now() - asked) / 1us;
            for (std::int64_t before = longest;
                 waited > before && !longest.compare_exchange_weak(before, waited);) {
            }
        });
    }
    isEnding = true;
    for (std::thread& thread : hostile) thread.join();
    return Result{.value = double(longest) / 1000, .unit = "ms", .limit = 1000};
});

/// Adds accounts. Half of them have sent a friend request, so that the tables are as full as in reality.
void AddAccounts(Database& database, int count) {
    database.RunScript(
        ("WITH RECURSIVE ids(id) AS (VALUES (20000000) UNION ALL SELECT id + 1 FROM ids LIMIT " +
         std::to_string(count) +
         ") INSERT INTO accounts (id, name, name_key) SELECT id, id, id FROM ids;"
         "INSERT INTO relations SELECT id, id + 1, 2, id FROM accounts WHERE id % 2 = 0 AND id >= "
         "20000000;"
         "INSERT INTO sessions SELECT randomblob(32), id, id FROM accounts WHERE id >= 20000000;")
            .c_str());
}

const Measure friends("friend request among 100,000 accounts", [] {
    const Folder folder;
    Store store(folder.File());
    const AccountId player = store.Accounts().SignIn("a\npassword").value();
    Database database(folder.File());
    AddAccounts(database, 100'000);
    AccountId other = 20'000'001;
    // A single transaction, because the disk is not what is measured.
    Transaction change(store);
    return Result{
        .value = Milliseconds([&] { store.Relations().Ask(player, other += 2); }), .unit = "ms", .limit = 1};
});

const Measure session("backend session among 100,000 accounts", [] {
    const Folder folder;
    Store store(folder.File());
    const AccountId player = store.Accounts().SignIn("a\npassword").value();
    Database database(folder.File());
    AddAccounts(database, 100'000);
    Transaction change(store);
    return Result{
        .value = Milliseconds([&] { store.Accounts().OpenSession(player); }), .unit = "ms", .limit = 1};
});

}  // namespace
