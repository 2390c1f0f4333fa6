#include <filesystem>

#include "Measure.h"
#include "engine/runtime/Guid.h"
#include "servers/players/PlayerServer.h"
#include "servers/players/TestPlayer.h"
#include "servers/players/WebSocketServer.h"
#include "servers/store/Store.h"

namespace {

using namespace Servers;

std::string AddressOf(int port) {
    return "ws://127.0.0.1:" + std::to_string(port) + "/";
}

struct Service {
    ~Service() { std::filesystem::remove_all(folder); }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store{folder / "players.sqlite"};
    const PlayerServer server{store, {.port = 0}};
};

/// Sends everything back.
class Echo : public WebSocketServer::Handler {
  public:
    Echo() { server.Start(); }
    ~Echo() override { server.Stop(); }
    void OnOpened(int64_t, const std::string&, const std::string&) override {}
    void OnText(int64_t client, std::string text) override { server.Send(client, std::move(text)); }
    void OnClosed(int64_t) override {}

    WebSocketServer server{{.certificate = {}, .key = {}, .files = {}}, *this};
};

/// Returns the time of the fastest of 50 calls, in microseconds. In the time that Microseconds takes, a fast
/// machine would sign in, or send requests, more often than the service allows.
template <class Work>
double FastestOfFew(Work&& work) {
    using Clock = std::chrono::steady_clock;
    double least = 1e9;
    for (int i = 0; i < 50; i++) {
        const auto start = Clock::now();
        work();
        least = std::min(least, std::chrono::duration<double, std::micro>(Clock::now() - start).count());
    }
    return least;
}

const Measure signIn("player service: sign in again", [] {
    Service service;
    const double least =
        FastestOfFew([&] { TestPlayer::SignedIn(AddressOf(service.server.Port()), "token"); });
    return Result{.value = least / 1000, .unit = "ms", .limit = 50};
});

const Measure ask("player service: request and response", [] {
    Service service;
    const auto player = TestPlayer::SignedIn(AddressOf(service.server.Port()), "token");
    const double least = FastestOfFew([&] { player->Ask({{"kind", "conversations"}}); });
    Echo echo;
    Engine::WebSocketClient client;
    client.OpenAsync(AddressOf(echo.server.Port())).Wait();
    const double bare = Microseconds([&] {
        client.SendAsync("?").Wait();
        client.ReceiveAsync().Wait();
    });
    return Result{.value = least, .unit = "us", .yardstick = bare, .limit = 5};
});

}  // namespace
