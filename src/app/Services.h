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

/// Runs the services in the foreground until a signal ends them or, if the options say so, until nobody has
/// used them for a minute (for a second if the program has been rebuilt).
void RunServices(const Options& options);

/// Keeps this machine's services running during the game: starts them in a process of their own whenever none
/// answer. All games of a user share them. Does nothing if the options name a server.
class SharedServices {
  public:
    /// Returns when the services answer or could not be started.
    explicit SharedServices(const Options& options);
    ~SharedServices();
    SharedServices(const SharedServices&) = delete;

  private:
    void StartIfNeeded();
    void KeepConnected();

    const Options& _options;
    /// Determined at the start, because the program may be rebuilt while it runs.
    const std::vector<std::string> _command;
    std::atomic<bool> _isEnding = false;
    std::mutex _mutex;
    std::unique_ptr<Engine::TcpSocket> _connection;
    std::thread _thread;
};

}  // namespace App
