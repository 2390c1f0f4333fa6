#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Event.h"

namespace Engine {

/// Another program that runs beside the game. It goes on when this object ends.
class Process {
  public:
    /// The program and its arguments, without a shell. One that stays keeps running when the terminal of the
    /// game is closed. InvalidOperationError when the program cannot be started.
    explicit Process(std::vector<std::string> command, bool stays = false);

    bool HasExited() const;
    /// 128 and the signal when one ended it; InvalidOperationError while it runs.
    int ExitCode() const;
    /// Raised once, on another thread; not for those who ask after the end.
    Event<>& Exited();

    /// Asks it to end.
    void Terminate();

  private:
    struct State;
    std::shared_ptr<State> _state;
};

}  // namespace Engine
