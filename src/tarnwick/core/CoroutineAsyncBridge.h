#pragma once

#include <functional>
#include <memory>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Lets asynchronous code await a frame routine: `co_await LoadRoutine();`
///
/// The routine runs on a hidden object that lives as long as the game. The awaiting code goes on right after
/// the routine has ended, on the main thread; an error of the routine is raised there.
class CoroutineAsyncBridge {
  public:
    /// Starts the routine. It has had its first step when this returns, and is never completed by then.
    static std::shared_ptr<CoroutineAsyncBridge> Launch(Routine routine);

    bool IsCompleted() const { return _isCompleted; }
    /// One continuation: a later one replaces it.
    void OnCompleted(std::function<void()> continuation) { _continuation = std::move(continuation); }
    /// Raises the routine's error; InvalidOperationError before the end.
    void GetResult() const;

  private:
    /// Lets go of who awaits a routine that was stopped: nobody would ever resume him.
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

/// The other way round: a routine that ends when a task has ended. A failure of the task is written to the
/// engine's log and not raised.
class TaskRoutineBase {
  protected:
    TaskRoutineBase() = default;
    static Routine WaitForTask(AnyTask task);
};

}  // namespace Vornhelm::Tarnwick
