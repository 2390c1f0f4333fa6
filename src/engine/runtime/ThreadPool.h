#pragma once

#include <functional>

namespace Engine {

/// Worker threads for whatever must not hold up the game. The pool grows while its workers are blocked: work
/// that waits for other work never stands still. It lives until the process ends.
class ThreadPool {
  public:
    static void Queue(std::function<void()> work);
    /// The calling thread is one of the workers.
    static bool IsWorker();
};

}  // namespace Engine
