#pragma once

#include <atomic>
#include <chrono>
#include <coroutine>
#include <functional>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "engine/runtime/Cancellation.h"
#include "engine/runtime/Coroutine.h"
#include "engine/runtime/Error.h"
#include "engine/runtime/SynchronizationContext.h"

/// Tasks: work that ends later, with a result or an error.
///
///     Task<int> Shop::BuyAsync(ItemId item) {
///         const Receipt receipt = co_await _service.Buy(item);   // resumes here, on this thread
///         co_return receipt.price;
///     }
///
/// - A task starts immediately: everything up to its first wait runs inside the call.
/// - Awaiting a completed task continues in the same call. Otherwise the rest is posted to the context that
///   was current at the await; without one, it runs on the thread that completed the task.
/// - Take a coroutine's parameters by value: what a reference points to may be gone when it resumes.
/// - `co_await` is not allowed in a catch block: keep the exception_ptr, leave the block, then await.
/// - If nothing awaits a task, call `Detach(task)`, so that a failure is not lost.

namespace Engine {

namespace Detail {

/// The state that a task and its awaiters share. It is reference-counted: a suspended coroutine is owned by
/// whatever will resume it, so one that nothing can resume any more is freed with everything that it holds.
class TaskState {
  public:
    void AddReference() { _references.fetch_add(1, std::memory_order_relaxed); }
    void Release() {
        if (_references.fetch_sub(1, std::memory_order_acq_rel) == 1) Destroy();
    }

    bool IsCompleted() const { return _completed.load(std::memory_order_acquire); }
    const std::exception_ptr& Error() const { return _error; }
    bool IsCancelled() const { return IsCompleted() && _cancelled; }

    /// Returns true for the first caller only, which then sets the result and calls `Complete`.
    bool Claim() { return !_claimed.exchange(true); }
    void Complete(std::exception_ptr error);

    /// Calls back on the completing thread. Returns false, without calling, if the task has already ended.
    bool WhenCompleted(std::function<void()> callback);

    /// Called when nothing can complete the task any more. Frees everything that waits for it.
    void Abandon();

  protected:
    virtual ~TaskState() = default;
    virtual void Destroy() = 0;

  private:
    std::atomic<int> _references = 1;
    std::atomic<bool> _claimed = false;
    std::atomic<bool> _completed = false;
    bool _cancelled = false;
    std::exception_ptr _error;
    std::mutex _mutex;
    std::vector<std::function<void()>> _callbacks;
};

template <class T>
class ResultState : public TaskState {
  public:
    std::optional<T> result;
};
template <>
class ResultState<void> : public TaskState {};

template <class T>
class SourceState : public ResultState<T> {
  protected:
    void Destroy() override { delete this; }
};

/// A suspended coroutine and the reference that keeps it alive.
class Suspended {
  public:
    Suspended(TaskState* state, std::coroutine_handle<> handle) : _state(state), _handle(handle) {}
    Suspended(const Suspended&) = delete;
    ~Suspended() {
        if (!_state) return;
        _state->Abandon();
        _state->Release();
    }
    /// Resumes the coroutine, which takes over the reference.
    void Resume() {
        _state = nullptr;
        _handle.resume();
    }
    void Forget() { _state = nullptr; }

  private:
    TaskState* _state;
    std::coroutine_handle<> _handle;
};

template <class T>
struct TaskPromise;

}  // namespace Detail

/// Returns the rest of a suspended coroutine as a callable, for awaitables written outside this file. Call it
/// once. Copies share it; if the last one is destroyed without a call, the coroutine is freed as soon as no
/// task refers to it.
template <class Promise>
std::function<void()> ContinuationOf(std::coroutine_handle<Promise> handle) {
    auto suspended = std::make_shared<Detail::Suspended>(&handle.promise(), handle);
    return [suspended] { suspended->Resume(); };
}

/// A task of any result type.
class AnyTask {
  public:
    AnyTask() = default;
    AnyTask(const AnyTask& other) : _state(other._state) {
        if (_state) _state->AddReference();
    }
    AnyTask(AnyTask&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
    AnyTask& operator=(AnyTask other) noexcept {
        std::swap(_state, other._state);
        return *this;
    }
    ~AnyTask() {
        if (_state) _state->Release();
    }

    /// Whether it refers to a task.
    explicit operator bool() const { return _state != nullptr; }
    bool operator==(const AnyTask& other) const { return _state == other._state; }

    /// Whether the task has ended, successfully or not. Like everything below, throws NullReferenceError if
    /// there is no task.
    bool IsCompleted() const { return State().IsCompleted(); }
    bool IsFaulted() const { return IsCompleted() && State().Error() && !State().IsCancelled(); }
    bool IsCancelled() const { return State().IsCancelled(); }
    /// Returns null while the task is running and after it has succeeded.
    std::exception_ptr Error() const { return IsCompleted() ? State().Error() : nullptr; }

    /// Calls back once when the task ends: immediately if it already has, or else on the completing thread.
    void OnCompleted(std::function<void()> callback) const;

    /// Blocks this thread until the task ends. Throws the task's error, if there is one.
    void Wait() const;
    /// The same for a limited time. Returns false if the task is still running then.
    bool Wait(std::chrono::milliseconds limit) const;

  protected:
    explicit AnyTask(Detail::TaskState* adopted) : _state(adopted) {}
    Detail::TaskState& State() const {
        if (!_state) throw NullReferenceError("an unset task was used");
        return *_state;
    }
    Detail::TaskState* _state = nullptr;
};

template <class T = void>
class [[nodiscard]] Task : public AnyTask {
  public:
    using Result = T;
    using promise_type = Detail::TaskPromise<T>;

    Task() = default;
    explicit Task(Detail::ResultState<T>* adopted) : AnyTask(adopted) {}

    /// Blocks until the task ends. Returns its result or throws its error.
    T GetResult() const {
        Wait();
        if constexpr (!std::is_void_v<T>) return *static_cast<Detail::ResultState<T>&>(State()).result;
    }

    static Task FromError(std::exception_ptr error) {
        auto* state = new Detail::SourceState<T>;
        state->Claim();
        state->Complete(std::move(error));
        return Task(state);
    }
    template <class... Value>
    static Task FromResult(Value&&... value) {
        auto* state = new Detail::SourceState<T>;
        state->Claim();
        if constexpr (!std::is_void_v<T>) state->result.emplace(std::forward<Value>(value)...);
        state->Complete(nullptr);
        return Task(state);
    }

    struct Awaiter {
        Task task;

        bool await_ready() const { return task.State().IsCompleted(); }

        template <class Promise>
        bool await_suspend(std::coroutine_handle<Promise> handle) {
            auto suspended = std::make_shared<Detail::Suspended>(&handle.promise(), handle);
            // Don't use the awaiter after this: its coroutine may already have resumed on another thread.
            const bool waits =
                task.State().WhenCompleted([suspended, context = SynchronizationContext::Current()] {
                    if (context) {
                        context->Post([suspended] { suspended->Resume(); });
                    } else {
                        suspended->Resume();
                    }
                });
            if (!waits) suspended->Forget();
            return waits;
        }

        T await_resume() const {
            if (const auto& error = task.State().Error()) std::rethrow_exception(error);
            if constexpr (!std::is_void_v<T>)
                return *static_cast<Detail::ResultState<T>&>(task.State()).result;
        }
    };
    Awaiter operator co_await() const { return Awaiter{*this}; }
};

/// Completes a task by hand, from any thread. Copies complete the same task; only the first call counts.
template <class T = void>
class TaskSource {
  public:
    TaskSource() : _end(std::make_shared<End>()) {}

    const Task<T>& GetTask() const { return _end->task; }

    template <class... Value>
    bool TrySetResult(Value&&... value) const {
        if (!State().Claim()) return false;
        if constexpr (!std::is_void_v<T>) State().result.emplace(std::forward<Value>(value)...);
        State().Complete(nullptr);
        return true;
    }
    bool TrySetError(std::exception_ptr error) const {
        if (!State().Claim()) return false;
        State().Complete(std::move(error));
        return true;
    }
    bool TrySetCancelled() const {
        return TrySetError(OperationCancelledError("the task was cancelled").ToPointer());
    }

  private:
    struct End {
        ~End() { state->Abandon(); }
        Detail::SourceState<T>* state = new Detail::SourceState<T>;
        Task<T> task{state};
    };
    Detail::SourceState<T>& State() const { return *_end->state; }
    std::shared_ptr<End> _end;
};

/// Ends when all tasks have ended. Throws any failures as an AggregateError, in the given order.
Task<> WhenAll(std::vector<AnyTask> tasks);

/// Ends after that much real time, or with a cancellation at most 50 ms after the token has been cancelled.
Task<> Delay(std::chrono::milliseconds time, CancellationToken token = {});

/// Lets a task run on its own. If it fails, its error is thrown again by work that is posted to the current
/// context; without a context, the error is recorded in the journal.
void Detach(const AnyTask& task);

// --- Inside the coroutines ---

namespace Detail {

template <class T>
struct TaskPromiseBase : ResultState<T>, CoroutineOwner {
    using CoroutineOwner::CoroutineOwner;

    struct FinalAwaiter {
        bool await_ready() noexcept { return false; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle) noexcept {
            Promise& promise = handle.promise();
            promise.owner = MemoryHold();
            promise.Complete(std::move(promise.failure));
            promise.Release();  // the reference of the running coroutine itself
        }
        void await_resume() noexcept {}
    };

    std::suspend_never initial_suspend() noexcept { return {}; }
    FinalAwaiter final_suspend() noexcept { return {}; }
    void unhandled_exception() { failure = std::current_exception(); }

    std::exception_ptr failure;
};

template <class T>
struct TaskPromise final : TaskPromiseBase<T> {
    using TaskPromiseBase<T>::TaskPromiseBase;
    Task<T> get_return_object() {
        this->AddReference();
        return Task<T>(this);
    }
    template <class Value>
    void return_value(Value&& value) {
        this->result.emplace(std::forward<Value>(value));
    }
    void Destroy() override { std::coroutine_handle<TaskPromise>::from_promise(*this).destroy(); }
};

template <>
struct TaskPromise<void> final : TaskPromiseBase<void> {
    using TaskPromiseBase<void>::TaskPromiseBase;
    Task<void> get_return_object() {
        AddReference();
        return Task<void>(this);
    }
    void return_void() {}
    void Destroy() override { std::coroutine_handle<TaskPromise>::from_promise(*this).destroy(); }
};

}  // namespace Detail
}  // namespace Engine
