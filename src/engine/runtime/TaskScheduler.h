#pragma once

#include <type_traits>

#include "engine/runtime/Task.h"

namespace Engine {

namespace Detail {

/// A function that runs at most once, and the task that represents it.
class ScheduledWork {
  public:
    virtual ~ScheduledWork() = default;
    virtual void Run() = 0;
    virtual void Cancel() = 0;

    std::atomic<bool> started = false;
    CancellationToken token;
};

template <class T>
struct Unwrapped {
    using Result = T;
};
template <class T>
struct Unwrapped<Task<T>> {
    using Result = T;
};

}  // namespace Detail

/// A task in a scheduler's queue. Copies refer to the same one.
class ScheduledTask {
  public:
    explicit ScheduledTask(std::shared_ptr<Detail::ScheduledWork> work) : _work(std::move(work)) {}
    bool operator==(const ScheduledTask&) const = default;

  private:
    friend class TaskScheduler;
    std::shared_ptr<Detail::ScheduledWork> _work;
};

/// Decides when and where queued tasks run.
class TaskScheduler {
  public:
    virtual ~TaskScheduler() = default;

    virtual void QueueTask(const ScheduledTask& task) = 0;
    /// Runs the task inside this call, if the scheduler allows it here. Returns whether it did.
    virtual bool TryExecuteTaskInline(const ScheduledTask& task, bool wasQueued) = 0;
    virtual std::vector<ScheduledTask> GetScheduledTasks() = 0;

    /// Returns the scheduler of the thread pool.
    static TaskScheduler& Default();

    /// Starts `function` on this scheduler and returns a task for it. If the function itself returns a
    /// task, both tasks end together. Cancelling the token prevents the function from starting, but does not
    /// interrupt it once it has started.
    template <class Function>
    auto Start(Function function, CancellationToken token = {}) {
        using Returned = std::invoke_result_t<Function&>;
        using Result = typename Detail::Unwrapped<Returned>::Result;

        struct Work final : Detail::ScheduledWork {
            explicit Work(Function work) : call(std::move(work)) {}
            void Run() override {
                try {
                    if constexpr (std::is_same_v<Returned, Task<Result>>) {
                        const Task<Result> inner = call();
                        inner.OnCompleted([source = source, inner] {
                            if (inner.Error()) {
                                source.TrySetError(inner.Error());
                            } else if constexpr (std::is_void_v<Result>) {
                                source.TrySetResult();
                            } else {
                                source.TrySetResult(inner.GetResult());
                            }
                        });
                    } else if constexpr (std::is_void_v<Returned>) {
                        call();
                        source.TrySetResult();
                    } else {
                        source.TrySetResult(call());
                    }
                } catch (...) {
                    source.TrySetError(std::current_exception());
                }
            }
            void Cancel() override { source.TrySetCancelled(); }
            Function call;
            TaskSource<Result> source;
        };

        auto work = std::make_shared<Work>(std::move(function));
        work->token = token;
        const Task<Result> task = work->source.GetTask();
        if (token.IsCancelled()) {
            work->Cancel();
        } else {
            QueueTask(ScheduledTask(work));
        }
        return task;
    }

  protected:
    /// Runs the task. Returns false if it has already been started. A cancelled task ends without running.
    static bool TryExecuteTask(const ScheduledTask& task);
};

/// Runs a blocking or long function on the thread pool.
template <class Function>
auto RunOnPool(Function function, CancellationToken token = {}) {
    return TaskScheduler::Default().Start(std::move(function), token);
}

}  // namespace Engine
