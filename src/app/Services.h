#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "app/Options.h"
#include "engine/runtime/TcpSocket.h"

namespace App {

/// Serves in the foreground until a signal ends it, or until nobody has used the services for a minute if the
/// options say so.
void RunServices(const Options& options);

/// Keeps the services of this machine running while the game does: starts them as a process of their own
/// whenever none answer. All games of a user share them. Nothing happens when the options name a server.
class SharedServices {
  public:
    /// Returns when they answer, or when they cannot be started.
    explicit SharedServices(const Options& options);
    ~SharedServices();
    SharedServices(const SharedServices&) = delete;

  private:
    void StartIfNeeded();
    void Hold();

    const Options& _options;
    /// Found at the start: the program may be built anew while it runs.
    const std::vector<std::string> _command;
    std::atomic<bool> _isEnding = false;
    std::mutex _mutex;
    std::unique_ptr<Engine::TcpSocket> _connection;
    std::thread _thread;
};

}  // namespace App
