#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "engine/runtime/TcpSocket.h"

namespace PlayTests {

/// Forwards the connections between a game and a service. Must exist until the program ends, because its
/// threads are never stopped.
class TcpRelay {
  public:
    enum class State {
        Open,
        Silent,  // nothing arrives in either direction until this is over
        Broken,  // all connections are closed, including new ones
    };

    /// A game that connects to `front` reaches the service at `back`. All data arrives after `delay`.
    TcpRelay(const std::string& front, const std::string& back, int port,
             std::chrono::milliseconds delay = {});
    TcpRelay(const TcpRelay&) = delete;

    void Set(State state);

  private:
    using Socket = std::shared_ptr<Engine::TcpSocket>;

    void Serve();
    void Pass(const Socket& from, const Socket& to);

    const std::string _back;
    const int _port;
    const std::chrono::milliseconds _delay;
    Engine::TcpListener _listener;
    std::atomic<State> _state = State::Open;
    std::mutex _mutex;
    std::vector<std::weak_ptr<Engine::TcpSocket>> _sockets;
};

}  // namespace PlayTests
