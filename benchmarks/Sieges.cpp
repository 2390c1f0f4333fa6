#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "Measure.h"
#include "RoomPlayers.h"
#include "engine/runtime/Guid.h"
#include "realtime/RoomIntruders.h"
#include "realtime/Server.h"
#include "servers/players/Intruders.h"
#include "servers/players/PlayerServer.h"
#include "servers/players/TestPlayer.h"
#include "servers/store/Store.h"

/// How the services cope with many hostile connections from a few networks.

namespace {

using namespace Servers;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

struct Service {
    ~Service() { std::filesystem::remove_all(folder); }
    std::string Address() const { return "ws://127.0.0.1:" + std::to_string(server.Port()) + "/"; }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    Store store{folder / "players.sqlite"};
    const PlayerServer server{store, {.port = 0}};
};

/// Measures the longest time that a player waits to sign in, or for a response, while `networks` networks
/// with `connections` connections each send as many requests as they can.
Result MeasureWaitDuringAttack(int networks, int connections) {
    const Service service;
    std::vector<std::unique_ptr<Intruders>> intruders;
    for (int i = 0; i < networks; ++i) {
        intruders.push_back(
            std::make_unique<Intruders>(Intruders::Settings{.from = "127.0.0." + std::to_string(i + 2),
                                                            .port = service.server.Port(),
                                                            .count = connections}));
    }
    const auto start = Clock::now();
    const auto areIn = [&](const auto& some) { return some->SignedIn() >= connections * 9 / 10; };
    while (!std::ranges::all_of(intruders, areIn) && Clock::now() - start < 20s)
        std::this_thread::sleep_for(50ms);

    double longest = 0;
    const auto measure = [&](auto&& work) {
        const auto asked = Clock::now();
        work();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - asked).count());
    };
    int asked = 0;
    for (const auto& some : intruders) asked -= some->Asked();
    for (int i = 0; i < 10; ++i) {
        std::unique_ptr<TestPlayer> player;
        measure([&] { player = TestPlayer::SignedIn(service.Address(), "player" + std::to_string(i)); });
        for (int k = 0; k < 5; ++k) {
            std::this_thread::sleep_for(40ms);
            measure([&] { player->Ask({{"kind", "conversations"}}); });
        }
    }
    for (const auto& some : intruders) asked += some->Asked();
    if (asked < 1000)
        throw std::runtime_error("the attackers sent only " + std::to_string(asked) + " requests");
    return Result{.value = longest, .unit = "ms", .limit = 1000};
}

const Measure beside10("player service: wait, 10 greedy connections",
                       [] { return MeasureWaitDuringAttack(1, 10); });
const Measure beside100("player service: wait, 100 from one network",
                        [] { return MeasureWaitDuringAttack(1, 100); });
const Measure beside480("player service: wait, 480 from one network",
                        [] { return MeasureWaitDuringAttack(1, 480); });
const Measure beside6("player service: wait, 480 from six networks",
                      [] { return MeasureWaitDuringAttack(6, 80); });

double MemoryInUse() {
    std::ifstream file("/proc/self/statm");
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

const Measure deaf("player service: memory for 480 who never read", [] {
    const Service service;
    const double before = MemoryInUse();
    double most = 0;
    const Intruders intruders({.port = service.server.Port(), .count = 480, .reads = false});
    for (int i = 0; i < 100; ++i) {
        std::this_thread::sleep_for(100ms);
        most = std::max(most, MemoryInUse() - before);
    }
    return Result{.value = most, .unit = "MB", .limit = 400};
});

/// Measures the longest time that two players need to enter a room and get a snapshot through, while
/// `networks` networks with `connections` connections each do what they can to prevent it.
Result MeasureEntryDuringAttack(int networks, int connections) {
    using Realtime::Testing::RoomIntruders, Realtime::Testing::RoomPlayers;
    const Realtime::Server server({.port = 0});
    std::vector<std::unique_ptr<RoomIntruders>> intruders;
    for (int i = 0; i < networks; ++i) {
        intruders.push_back(std::make_unique<RoomIntruders>(RoomIntruders::Settings{
            .from = "127.0.0." + std::to_string(i + 2), .port = server.Port(), .count = connections}));
    }
    std::this_thread::sleep_for(5s);
    double longest = 0;
    std::vector<std::unique_ptr<RoomPlayers>> pairs;
    for (int i = 0; i < 20; ++i) {
        const auto start = Clock::now();
        RoomPlayers& pair = *pairs.emplace_back(
            std::make_unique<RoomPlayers>(server.Port(), std::to_string(i), Realtime::Texts(2)));
        const auto serve = [&](const auto& isDone) {
            bool hasArrived = false;
            while (!isDone(hasArrived)) {
                if (Clock::now() - start > 10s) throw std::runtime_error("the players cannot enter");
                std::this_thread::sleep_for(1ms);
                for (const auto& each : pairs) each->Serve([&] { hasArrived = true; });
            }
        };
        serve([&](bool) { return pair.IsComplete(); });
        auto sent = Clock::now() - 1s;
        serve([&](bool hasArrived) {
            if (Clock::now() - sent > 50ms) pair.Stream(0), sent = Clock::now();  // the last one may be lost
            return hasArrived;
        });
        longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    int entered = 0;
    for (const auto& some : intruders) entered += some->Entered();
    if (entered < 100)
        throw std::runtime_error("the attackers entered only " + std::to_string(entered) + " times");
    return Result{.value = longest, .unit = "ms", .limit = 1000};
}

const Measure rooms1("room service: wait, 560 from one network",
                     [] { return MeasureEntryDuringAttack(1, 560); });
const Measure rooms7("room service: wait, 560 from seven networks",
                     [] { return MeasureEntryDuringAttack(7, 80); });

const Measure play("siege: from Play into a match with others", [] {
    std::FILE* const output = popen("tests/play/siege '" PROGRAM "' 2> /dev/null", "r");
    std::vector<double> times;
    for (double seconds = 0; output && std::fscanf(output, "%lf", &seconds) == 1;) times.push_back(seconds);
    if (!output || pclose(output) != 0 || times.size() != 6) {
        throw std::runtime_error("only " + std::to_string(times.size()) + " of 6 players got in");
    }
    // The fourth of the six players counts: by chance, some enter several matches in a row that never start.
    // If players gave up on a match sooner, they would abandon companions with slow phones.
    return Result{.value = times[times.size() / 2], .unit = "s", .limit = 120};
});

}  // namespace
