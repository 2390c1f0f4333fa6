#pragma once

#include <functional>
#include <memory>

#include "engine/runtime/Bytes.h"
#include "engine/system/Process.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Something that asynchronous code can wait for; it never fails.
class Awaitable {
  public:
    virtual ~Awaitable() = default;
    /// Calls back once when the wait is over. One wait for each object, unless it says otherwise.
    virtual void OnCompleted(std::function<void()> continuation) = 0;
    virtual bool IsCompleted() const = 0;
};
using AwaitableRef = std::shared_ptr<Awaitable>;

struct AwaitableAwaiter {
    AwaitableRef awaitable;
    bool await_ready() const { return awaitable->IsCompleted(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> handle) const {
        const AwaitableRef kept = awaitable;  // the coroutine may go on, and end, inside the call
        kept->OnCompleted(ContinuationOf(handle));
    }
    void await_resume() const {}
};
inline AwaitableAwaiter operator co_await(AwaitableRef awaitable) {
    return {std::move(awaitable)};
}

/// What asynchronous code of the game waits for: `co_await Awaiters::Seconds(0.5f);`
class Awaiters {
  public:
    static bool IsMainThread();
    /// Tells the engine's log on which thread, and in which context, the caller runs.
    static void LogThread(std::string_view message);

    /// Goes on in the update pump of the main thread; at once when it is there already.
    static AwaitableRef MainThread();
    /// Goes on on a worker thread; at once when the caller is on none but a worker.
    static AwaitableRef WorkerThread();
    /// Real time. 0 or less on the main thread waits for the next pump, elsewhere for nothing.
    static AwaitableRef Seconds(float seconds);
    /// Asked once in each update pump.
    static AwaitableRef EngineOperation(std::shared_ptr<Operation> operation);
    /// The exit code, once the program has ended.
    static Task<std::int32_t> WaitForExit(Process process);
    static Task<> WhenAll(std::vector<AnyTask> tasks) { return Engine::WhenAll(std::move(tasks)); }

    /// On a worker thread, with the limits and errors of Download.h. The token keeps a download from starting; one
    /// that runs goes on to its end.
    static Task<std::string> DownloadStringAsync(std::string address, CancellationToken token = {});
    static Task<Bytes> DownloadDataAsync(std::string address, CancellationToken token = {});
};

}  // namespace Vornhelm::Tarnwick
