// Stands between a game and its services, and lets little through:
//
//     bad-network ADDRESS SERVICES [loss=0.05] [delay=100] [jitter=30] [away=FILE+10]
//
// The game finds at ADDRESS what the services at SERVICES offer; both belong to this machine. `loss` is the
// part of the rooms' datagrams that vanish, `delay` and `jitter` are milliseconds each way. With `away`,
// nothing passes for so many seconds from the moment when somebody has written to the file. It runs until it
// is killed.

#include <cstdio>
#include <filesystem>
#include <map>
#include <thread>

#include "engine/runtime/TcpSocket.h"
#include "engine/runtime/Text.h"
#include "realtime/LossyRelay.h"

namespace {

using namespace std::chrono_literals;

constexpr int Rooms = 5055;
constexpr int ConnectionPorts[] = {2222, 2223};  // the backend's, the players' service's

struct Settings {
    std::string front, back;
    Realtime::Testing::Weather weather;
    std::string awayFile;
    double awayFor = 0;
};

template <class T>
T Number(const std::string& text) {
    const auto number = Engine::TryParse<T>(text);
    if (!number) throw Engine::ArgumentError("\"" + text + "\" is no number");
    return *number;
}

Settings Read(const std::vector<std::string>& words) {
    if (words.size() < 2) throw Engine::ArgumentError("two addresses are needed");
    Settings settings;
    settings.front = words[0];
    settings.back = words[1];
    for (size_t i = 2; i < words.size(); i++) {
        const std::vector<std::string> sides = Engine::Split(words[i], "=");
        const std::string& value = sides.back();
        if (sides[0] == "loss") {
            settings.weather.loss = Number<float>(value);
        } else if (sides[0] == "delay") {
            settings.weather.delay = Number<int>(value);
        } else if (sides[0] == "jitter") {
            settings.weather.jitter = Number<int>(value);
        } else if (sides[0] == "away") {
            const size_t plus = value.rfind('+');
            settings.awayFile = value.substr(0, plus);
            settings.awayFor = Number<float>(value.substr(plus + 1));
        } else {
            throw Engine::ArgumentError("a network has no \"" + words[i] + "\"");
        }
    }
    return settings;
}

/// Connections lose nothing, but all of it comes late.
class Connections {
  public:
    Connections(const Settings& settings, int port, const std::atomic<bool>& isAway)
        : _settings(settings), _port(port), _isAway(isAway), _listener(settings.front, port) {}

    [[noreturn]] void Serve() {
        for (;;) {
            std::shared_ptr<Engine::TcpSocket> game = _listener.Accept(), service;
            try {
                service = Engine::TcpSocket::Connect(_settings.back, _port, 5s);
            } catch (const Engine::SocketError&) {
                continue;
            }
            std::thread([=, this] { Pass(*game, *service); }).detach();
            std::thread([=, this] { Pass(*service, *game); }).detach();
        }
    }

  private:
    void Pass(Engine::TcpSocket& from, Engine::TcpSocket& to) {
        try {
            std::vector<char> bytes(64 << 10);
            while (const size_t size = from.Read(bytes.data(), bytes.size())) {
                std::this_thread::sleep_for(std::chrono::milliseconds(_settings.weather.delay));
                while (_isAway) std::this_thread::sleep_for(10ms);
                to.Write(bytes.data(), size);
            }
        } catch (const Engine::SocketError&) {
        }
        to.Close();
    }

    const Settings _settings;
    const int _port;
    const std::atomic<bool>& _isAway;
    Engine::TcpListener _listener;
};

[[noreturn]] void Run(const Settings& settings) {
    std::atomic<bool> isAway = false;
    Realtime::Testing::LossyRelay rooms(1, settings.weather, settings.front, Rooms);
    rooms.Start(Rooms, settings.back);
    for (const int port : ConnectionPorts) {
        auto* const connections = new Connections(settings, port, isAway);
        std::thread([=] { connections->Serve(); }).detach();
    }
    std::puts("The network is bad.");
    std::fflush(stdout);

    const auto isWritten = [&] {
        std::error_code error;  // it need not be there yet
        const auto size = std::filesystem::file_size(settings.awayFile, error);
        return !error && size > 0;
    };
    while (!isWritten()) std::this_thread::sleep_for(50ms);
    isAway = true;
    rooms.Unplug(0, true);
    std::this_thread::sleep_for(std::chrono::duration<double>(settings.awayFor));
    isAway = false;
    rooms.Unplug(0, false);
    for (;;) std::this_thread::sleep_for(1h);
}

}  // namespace

int main(int count, char** words) {
    try {
        Run(Read({words + 1, words + count}));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
