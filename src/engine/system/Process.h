#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Event.h"

namespace Engine {

/// Another program that runs alongside the game. It keeps running when this object is destroyed.
class Process {
  public:
    /// Starts a program with its arguments, without a shell. If `stays` is set, it keeps running when the
    /// game's terminal is closed. Throws InvalidOperationError if the program cannot be started.
    explicit Process(std::vector<std::string> command, bool stays = false);

    bool HasExited() const;
    /// Returns 128 plus the signal if one ended it. Throws InvalidOperationError while it is running.
    int ExitCode() const;
    /// Raised once, on another thread. Handlers that are added after the end are not called.
    Event<>& Exited();

    /// Asks it to exit.
    void Terminate();

  private:
    struct State;
    std::shared_ptr<State> _state;
};

}  // namespace Engine
