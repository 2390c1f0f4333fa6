// Simulates a bad network between a game and its services:
//
//     bad-network ADDRESS SERVICES [loss=0.05] [delay=100] [jitter=30] [away=FILE+10]
//
// A game that connects to ADDRESS reaches the services at SERVICES. Both addresses belong to this machine.
// `delay` is in milliseconds, in each direction. For the datagrams of the room service, it varies by up to
// `jitter`, and `loss` is the share of them that get lost. With `away=FILE+10`, nothing passes for 10 s once
// something has been written to the file. The signal USR1 cuts the network until the signal arrives again.
// Runs until it is killed.

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <thread>
#include <utility>

#include "TcpRelay.h"
#include "engine/runtime/Text.h"
#include "realtime/LossyRelay.h"

namespace {

using namespace std::chrono_literals;

using PlayTests::TcpRelay;

volatile std::sig_atomic_t isCut = 0;

constexpr int Rooms = 5055, Backend = 2222, Players = 2223;

struct Settings {
    std::string front, back;
    Realtime::Testing::NetworkConditions network;
    std::string awayFile;
    double awayFor = 0;
};

template <class T>
T Number(const std::string& text) {
    const auto number = Engine::TryParse<T>(text);
    if (!number) throw Engine::ArgumentError("\"" + text + "\" is not a number");
    return *number;
}

Settings Read(const std::vector<std::string>& words) {
    if (words.size() < 2) throw Engine::ArgumentError("needs two addresses");
    Settings settings;
    settings.front = words[0];
    settings.back = words[1];
    for (size_t i = 2; i < words.size(); i++) {
        const std::vector<std::string> sides = Engine::Split(words[i], "=");
        const std::string& value = sides.back();
        if (sides[0] == "loss") {
            settings.network.loss = Number<float>(value);
        } else if (sides[0] == "delay") {
            settings.network.delay = Number<int>(value);
        } else if (sides[0] == "jitter") {
            settings.network.jitter = Number<int>(value);
        } else if (sides[0] == "away") {
            const size_t plus = value.rfind('+');
            settings.awayFile = value.substr(0, plus);
            settings.awayFor = Number<float>(value.substr(plus + 1));
        } else {
            throw Engine::ArgumentError("unknown setting \"" + words[i] + "\"");
        }
    }
    return settings;
}

[[noreturn]] void Run(const Settings& settings) {
    Realtime::Testing::LossyRelay rooms(1, settings.network, settings.front, Rooms);
    rooms.Start(Rooms, settings.back);
    const std::chrono::milliseconds delay(settings.network.delay);
    TcpRelay backend(settings.front, settings.back, Backend, delay);
    TcpRelay players(settings.front, settings.back, Players, delay);
    std::puts("The network is bad.");
    std::fflush(stdout);

    const auto isWritten = [&] {
        std::error_code error;  // the file may not exist yet
        const auto size = std::filesystem::file_size(settings.awayFile, error);
        return !error && size > 0;
    };
    using Clock = std::chrono::steady_clock;
    const std::chrono::duration<double> awayFor(settings.awayFor);
    std::optional<Clock::time_point> awaySince;
    for (bool wasUnplugged = false;; std::this_thread::sleep_for(20ms)) {
        if (!awaySince && isWritten()) awaySince = Clock::now();
        const bool isAway = awaySince && Clock::now() - *awaySince < awayFor;
        const bool isUnplugged = isAway || isCut;
        if (std::exchange(wasUnplugged, isUnplugged) == isUnplugged) continue;
        rooms.Unplug(0, isUnplugged);
        for (TcpRelay* const relay : {&backend, &players}) {
            relay->Set(isUnplugged ? TcpRelay::State::Silent : TcpRelay::State::Open);
        }
    }
}

}  // namespace

int main(int count, char** words) {
    std::signal(SIGUSR1, [](int) { isCut = !isCut; });
    try {
        Run(Read({words + 1, words + count}));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
