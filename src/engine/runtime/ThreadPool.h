#pragma once

#include <functional>

namespace Engine {

/// Worker threads for everything that must not hold up the game. The pool grows while its workers are
/// blocked, so that work can wait for other work. It exists until the process ends.
class ThreadPool {
  public:
    static void Queue(std::function<void()> work);
    /// Whether the calling thread is one of the workers.
    static bool IsWorker();
};

}  // namespace Engine
