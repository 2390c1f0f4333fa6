#include "TcpRelay.h"

#include <thread>
#include <utility>

namespace PlayTests {

using namespace std::chrono_literals;

TcpRelay::TcpRelay(const std::string& front, const std::string& back, int port,
                   std::chrono::milliseconds delay)
    : _back(back), _port(port), _delay(delay), _listener(front, port) {
    std::thread([this] { Serve(); }).detach();
}

void TcpRelay::Set(State state) {
    _state = state;
    if (state != State::Broken) return;
    const std::lock_guard lock(_mutex);
    for (const auto& socket : std::exchange(_sockets, {})) {
        if (const Socket open = socket.lock()) open->Close();
    }
}

void TcpRelay::Serve() {
    for (;;) {
        const Socket game = _listener.Accept();
        if (_state == State::Broken) continue;
        Socket service;
        try {
            service = Engine::TcpSocket::Connect(_back, _port, 5s);
        } catch (const Engine::SocketError&) {
            continue;
        }
        {
            const std::lock_guard lock(_mutex);
            std::erase_if(_sockets, [](const auto& socket) { return socket.expired(); });
            _sockets.insert(_sockets.end(), {game, service});
        }
        std::thread([=, this] { Pass(game, service); }).detach();
        std::thread([=, this] { Pass(service, game); }).detach();
    }
}

void TcpRelay::Pass(const Socket& from, const Socket& to) {
    const auto waitWhileSilent = [this] {
        while (_state == State::Silent) std::this_thread::sleep_for(10ms);
    };
    try {
        std::vector<char> bytes(64 << 10);
        while (const size_t size = from->Read(bytes.data(), bytes.size())) {
            std::this_thread::sleep_for(_delay);
            waitWhileSilent();
            to->Write(bytes.data(), size);
        }
    } catch (const Engine::SocketError&) {
    }
    waitWhileSilent();
    to->Close();
}

}  // namespace PlayTests
