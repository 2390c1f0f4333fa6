#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <iostream>

#include "Bot.h"
#include "LossyRelay.h"
#include "realtime/Server.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

using Clock = std::chrono::steady_clock;

constexpr size_t PlayerCount = 3;

/// The schedule, in seconds.
struct Script {
    double length;  // of the active part; a quiet period follows
    double lateJoin = length * 0.2;
    double stumble = length * 0.35;
    double masterLeaves = length * 0.75;
    static constexpr double Outage = 10;
    static constexpr int Quiet = 600;  // rounds of 10 ms, to let everything arrive
};

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

/// Runs one player, writes its report to the pipe, and ends this process.
[[noreturn]] void Play(size_t index, std::uint16_t port, Clock::time_point start, const Script& script,
                       int pipe) {
    Bot bot(MakeNetworkLink(), std::to_string(index), unsigned(index));
    bot.player->settings.port = port;
    bool hasLeft = false;
    int quiet = 0;
    for (double time = 0; quiet < Script::Quiet; time = SecondsSince(start)) {
        if (index != 2 || time >= script.lateJoin) {
            bot.Update();
            if (time < script.length) {
                bot.Act();
            } else {
                bot.player->SetMessageQueueRunning(true);  // it may still be pretending to load
                ++quiet;
            }
            if (time >= script.masterLeaves && !std::exchange(hasLeft, true) && bot.player->IsMaster()) {
                bot.StartAgain();
            }
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    const std::string report = bot.MakeReport().Serialize();
    for (size_t written = 0; written < report.size();) {
        const ssize_t count = write(pipe, report.data() + written, report.size() - written);
        if (count <= 0) break;
        written += size_t(count);
    }
    close(pipe);
    _exit(testing::Test::HasFailure() ? 1 : 0);
}

std::string ReadAll(int pipe) {
    std::string text;
    char buffer[4096];
    for (ssize_t count; (count = read(pipe, buffer, sizeof(buffer))) > 0;) text.append(buffer, size_t(count));
    close(pipe);
    return text;
}

// Three processes play over real sockets, with 5 % loss, 100 ms delay and 30 ms jitter in each direction.
// One joins late, one loses the connection for 10 s, and the master leaves and returns as a new player.
// SOAK_SECONDS sets the duration.
TEST(Soak, ThreeProcessesAgree) {
    const char* seconds = std::getenv("SOAK_SECONDS");
    const Script script{seconds ? std::atof(seconds) : 40};
    LossyRelay relay(PlayerCount, {.delay = 100, .jitter = 30, .loss = 0.05});
    const Clock::time_point start = Clock::now();

    std::vector<pid_t> processes;
    std::vector<int> pipes;
    for (size_t i = 0; i < PlayerCount; ++i) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t process = fork();
        ASSERT_GE(process, 0);
        if (process == 0) Play(i, relay.Port(i), start, script, ends[1]);
        close(ends[1]);
        processes.push_back(process);
        pipes.push_back(ends[0]);
    }
    const Server server({.port = 0});
    relay.Start(server.Port());
    const auto waitUntil = [&](double time) {
        std::this_thread::sleep_until(
            start + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(time)));
    };
    waitUntil(script.stumble);
    relay.Unplug(1, true);
    waitUntil(script.stumble + Script::Outage);
    relay.Unplug(1, false);

    std::vector<Bot::Report> reports;
    for (const int pipe : pipes) reports.push_back(Bot::Report::Parse(ReadAll(pipe)));
    for (const pid_t process : processes) {
        int status = 0;
        waitpid(process, &status, 0);
        EXPECT_EQ(status, 0);
    }
    size_t calls = 0;
    for (size_t i = 0; i < PlayerCount; ++i) {
        const std::string differences = Differences(reports[i], reports[(i + 1) % PlayerCount]);
        EXPECT_TRUE(differences.empty()) << differences;
        for (const auto& [view, log] : reports[i].calls) calls += log.size();
    }
    std::cout << calls << " calls on " << PlayerCount << " clients; " << relay.Dropped() << " of "
              << relay.Taken() << " datagrams lost\n"
              << reports[0].state;
    EXPECT_GT(calls, 3 * size_t(script.length));
    EXPECT_NE(reports[0].state, "no room");
}

}  // namespace
