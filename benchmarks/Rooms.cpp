#include <ctime>
#include <queue>
#include <random>
#include <thread>

#include "Measure.h"
#include "RoomPlayers.h"
#include "realtime/server/ServerLoop.h"

/// What the room service costs.

namespace {

using namespace Realtime;
using namespace Realtime::Wire;
using Realtime::Testing::RoomPlayers;
using Clock = std::chrono::steady_clock;

double ProcessorSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

/// Returns the CPU time that a server needs for each datagram that it sends, in microseconds. The players
/// take turns with it on this thread, and their time does not count.
template <class ServeOnce>
double ServerTime(RoomPlayers& room, ServeOnce serve) {
    double least = 1e12;
    for (int repeat = 0; repeat < 5; ++repeat) {
        std::this_thread::sleep_for(std::chrono::seconds(1));  // each player may send 60 snapshots per second
        double time = 0;
        int arrived = 0;
        for (int round = 0; round < 55; ++round) {
            for (size_t i = 0; i < room.PlayerCount(); ++i) room.Stream(i);
            const double start = ProcessorSeconds();
            serve();
            time += ProcessorSeconds() - start;
            room.Serve([&] { ++arrived; });
        }
        if (arrived != 55 * int(room.PlayerCount())) throw std::runtime_error("snapshots were lost");
        least = std::min(least, time / arrived * 1e6);
    }
    return least;
}

const Measure relay("room service: relay a snapshot", [] {
    const auto enter = [](RoomPlayers& room, auto serve) {
        for (int i = 0; i < 1000 && !room.IsComplete(); ++i) {
            room.Serve([] {});
            serve();
        }
        room.Serve([] {});
        serve();
    };
    ServerLoop server({.port = 0});
    RoomPlayers players(server.Port(), "room", Texts(2));  // each one's snapshot goes to the other
    const auto serve = [&] { server.Serve(1); };
    enter(players, serve);
    const double relayed = ServerTime(players, serve);

    // The yardstick sends each datagram back as it is.
    Host echo("127.0.0.1", 0, 16);
    RoomPlayers talkers(echo->address.port, "echo", Texts(2));
    const auto sendBack = [&] {
        echo.Wait(1);
        ENetEvent event;
        while (echo.Next(event)) {
            if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
            if (MessageId(event.packet->data[0]) == MessageId::EnterRoom) {
                RoomEntered answer;
                answer.actorNumber = 1;
                enet_peer_send(event.peer, 0, Host::MakePacket(Encode(answer), Channel::Ordered));
            } else if (event.channelID == enet_uint8(Channel::Unreliable)) {
                const Engine::ByteView data(event.packet->data, event.packet->dataLength);
                enet_peer_send(event.peer, 1, Host::MakePacket(data, Channel::Unreliable));
            }
            enet_packet_destroy(event.packet);
        }
        echo.Flush();
    };
    enter(talkers, sendBack);
    return Result{.value = relayed, .unit = "us", .yardstick = ServerTime(talkers, sendBack), .limit = 2};
});

struct Load {
    double delay99 = 0;  // ms
    double busy = 0;     // share of one core
};

/// Runs 500 players in 50 rooms, each sending 15 snapshots per second, on a server with a core of its own.
///
/// The snapshots are really sent, but on a simulated clock, which advances by the CPU time that the server
/// needs: whatever arrives in that time has to wait. The best of several seconds counts.
const Load& MeasureFullServer() {
    static const Load load = [] {
        constexpr size_t roomCount = 50, playersPerRoom = 10;
        constexpr double interval = 1.0 / 15;
        constexpr int seconds = 6;
        ServerLoop server({.port = 0});
        std::vector<std::unique_ptr<RoomPlayers>> rooms;
        size_t arrived = 0;
        const auto takeAll = [&] {
            for (const auto& room : rooms) room->Serve([&] { ++arrived; });
        };
        for (size_t i = 0; i < roomCount; ++i) {
            rooms.push_back(
                std::make_unique<RoomPlayers>(server.Port(), std::to_string(i), Texts(playersPerRoom), true));
            while (!rooms.back()->IsComplete()) {
                rooms.back()->Serve([] {});
                server.Serve(1);
            }
        }
        std::priority_queue<std::pair<double, size_t>, std::vector<std::pair<double, size_t>>, std::greater<>>
            due;
        std::mt19937 random(1);
        for (size_t player = 0; player < roomCount * playersPerRoom; ++player) {
            due.emplace(std::uniform_real_distribution(0.0, interval)(random), player);
        }
        double time = 0;
        size_t sent = 0;
        Load best{1e9, 1e9};
        const auto start = Clock::now();
        for (int second = 1; second <= seconds; ++second) {
            std::vector<double> delays, sentAt;
            double busy = 0;
            while (time < second) {
                time = std::max(time, due.top().first);
                // The server counts messages by the real clock, so that must not fall behind the simulated
                // one.
                std::this_thread::sleep_until(
                    start + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(time)));
                sentAt.clear();
                while (due.top().first <= time) {
                    const auto [at, player] = due.top();
                    due.pop();
                    due.emplace(at + interval, player);
                    rooms[player / playersPerRoom]->Stream(player % playersPerRoom);
                    sentAt.push_back(at);
                }
                const double before = ProcessorSeconds();
                server.Serve(0);
                const double used = ProcessorSeconds() - before;
                time += used;
                busy += used;
                for (const double at : sentAt) delays.push_back((time - at) * 1000);
                takeAll();
            }
            sent += delays.size();
            const auto place = delays.begin() + std::ptrdiff_t(delays.size() * 99 / 100);
            std::nth_element(delays.begin(), place, delays.end());
            best = {std::min(best.delay99, *place), std::min(best.busy, busy)};
        }
        takeAll();
        if (arrived < sent * (playersPerRoom - 1) * 99 / 100) {
            throw std::runtime_error("only " + std::to_string(arrived) + " snapshots arrived");
        }
        return best;
    }();
    return load;
}

const Measure delay("room service: p99 delay with 500 players",
                    [] { return Result{.value = MeasureFullServer().delay99, .unit = "ms", .limit = 2}; });
const Measure busy("room service: cores used by 500 players",
                   [] { return Result{.value = MeasureFullServer().busy, .unit = "cores", .limit = 1}; });

}  // namespace
