#pragma once

#include <functional>
#include <memory>

#include "engine/runtime/Bytes.h"
#include "engine/system/Process.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Something that asynchronous code can wait for. It never fails.
class Awaitable {
  public:
    virtual ~Awaitable() = default;
    /// Calls back once when the wait is over. An object can only be awaited once, unless it says otherwise.
    virtual void OnCompleted(std::function<void()> continuation) = 0;
    virtual bool IsCompleted() const = 0;
};
using AwaitableRef = std::shared_ptr<Awaitable>;

struct AwaitableAwaiter {
    AwaitableRef awaitable;
    bool await_ready() const { return awaitable->IsCompleted(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) const {
        const AwaitableRef kept = awaitable;  // the coroutine may resume, and end, inside the call
        kept->OnCompleted(ContinuationOf(handle));
    }
    void await_resume() const {}
};
inline AwaitableAwaiter operator co_await(AwaitableRef awaitable) {
    return {std::move(awaitable)};
}

/// What the game's asynchronous code waits for: `co_await Awaiters::Seconds(0.5f);`
class Awaiters {
  public:
    static bool IsMainThread();
    /// Logs the message with the caller's thread and, on the main thread, its context and the frame.
    static void LogThread(std::string_view message);

    /// Resumes in the update pump of the main thread, or at once if the pump's context is the current one.
    static AwaitableRef MainThread();
    /// Resumes on a worker thread, or at once if the caller is not on the main thread.
    static AwaitableRef WorkerThread();
    /// Waits in real time. On the main thread, 0 or less waits for the next pump; elsewhere, it does not
    /// wait.
    static AwaitableRef Seconds(float seconds);
    /// Checks the operation once in each update pump.
    static AwaitableRef EngineOperation(std::shared_ptr<Operation> operation);
    /// Returns the exit code once the program has ended.
    static Task<std::int32_t> WaitForExit(Process process);
    static Task<> WhenAll(std::vector<AnyTask> tasks) { return Engine::WhenAll(std::move(tasks)); }

    /// Downloads on a worker thread, with the limits and errors of Download.h. The token keeps a download
    /// from starting, but does not stop one that is running.
    static Task<std::string> DownloadStringAsync(std::string address, CancellationToken token = {});
    static Task<Bytes> DownloadDataAsync(std::string address, CancellationToken token = {});
};

}  // namespace Vornhelm::Tarnwick
