#pragma once

#include <functional>
#include <memory>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Lets asynchronous code await a frame routine: `co_await LoadRoutine();`
///
/// The routine runs on a hidden object that exists for as long as the game. When the routine ends, the
/// awaiting code resumes on the main thread. The routine's errors are thrown there.
class CoroutineAsyncBridge {
  public:
    /// Starts the routine and runs its first step. The returned bridge is not completed yet, even if the
    /// routine has ended in that step.
    static std::shared_ptr<CoroutineAsyncBridge> Launch(Routine routine);

    bool IsCompleted() const { return _isCompleted; }
    /// There is only one continuation: a later one replaces it.
    void OnCompleted(std::function<void()> continuation) { _continuation = std::move(continuation); }
    /// Throws the routine's error, or InvalidOperationError before its end.
    void GetResult() const;

  private:
    /// Releases the code that awaits a stopped routine: nothing would ever resume it.
    struct Release;
    static Routine Wrap(Routine routine, std::shared_ptr<CoroutineAsyncBridge> bridge);

    std::function<void()> _continuation;
    std::exception_ptr _failure;
    bool _isCompleted = false;
};

class CoroutineAwaitExtensions {
  public:
    static std::shared_ptr<CoroutineAsyncBridge> GetAwaiter(Routine routine) {
        return CoroutineAsyncBridge::Launch(std::move(routine));
    }
};

struct RoutineAwaiter {
    std::shared_ptr<CoroutineAsyncBridge> bridge;
    bool await_ready() const { return bridge->IsCompleted(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) const {
        bridge->OnCompleted(ContinuationOf(handle));
    }
    void await_resume() const { bridge->GetResult(); }
};
inline RoutineAwaiter operator co_await(Routine routine) {
    return {CoroutineAwaitExtensions::GetAwaiter(std::move(routine))};
}

/// Lets a frame routine wait for a task. If the task fails, the error is logged and not thrown.
class TaskRoutineBase {
  protected:
    TaskRoutineBase() = default;
    static Routine WaitForTask(AnyTask task);
};

}  // namespace Vornhelm::Tarnwick
