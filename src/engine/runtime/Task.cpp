#include "engine/runtime/Task.h"

#include <condition_variable>
#include <map>
#include <thread>

#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"
#include "engine/runtime/TaskScheduler.h"
#include "engine/runtime/ThreadPool.h"

namespace Engine {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

// --- Contexts ---

namespace {
thread_local std::shared_ptr<SynchronizationContext> currentContext;
}

void SynchronizationContext::Post(std::function<void()> callback) {
    ThreadPool::Queue(std::move(callback));
}
const std::shared_ptr<SynchronizationContext>& SynchronizationContext::Current() {
    return currentContext;
}
void SynchronizationContext::SetCurrent(std::shared_ptr<SynchronizationContext> context) {
    currentContext = std::move(context);
}

// --- Tasks ---

void Detail::TaskState::Complete(std::exception_ptr error) {
    if (error) {
        try {
            std::rethrow_exception(error);
        } catch (const OperationCancelledError&) {
            _cancelled = true;
        } catch (...) {
        }
    }
    std::vector<std::function<void()>> callbacks;
    {
        std::lock_guard lock(_mutex);
        _error = std::move(error);
        _completed.store(true, std::memory_order_release);
        callbacks.swap(_callbacks);
    }
    for (auto& callback : callbacks) Guard("the end of a task", callback);
}

void Detail::TaskState::Abandon() {
    std::vector<std::function<void()>> callbacks;
    std::lock_guard lock(_mutex);
    callbacks.swap(_callbacks);  // freed after the lock, as they may hold this very state
}

bool Detail::TaskState::WhenCompleted(std::function<void()> callback) {
    std::lock_guard lock(_mutex);
    if (IsCompleted()) return false;
    _callbacks.push_back(std::move(callback));
    return true;
}

void AnyTask::OnCompleted(std::function<void()> callback) const {
    if (!State().WhenCompleted(callback)) callback();
}

void AnyTask::Wait() const {
    while (!Wait(milliseconds(60'000))) {
    }
}

bool AnyTask::Wait(milliseconds limit) const {
    struct Signal {
        std::mutex mutex;
        std::condition_variable changed;
        bool ended = false;
    };
    if (!IsCompleted()) {
        const auto signal = std::make_shared<Signal>();
        OnCompleted([signal] {
            std::lock_guard lock(signal->mutex);
            signal->ended = true;
            signal->changed.notify_all();
        });
        std::unique_lock lock(signal->mutex);
        if (!signal->changed.wait_for(lock, limit, [&] { return signal->ended; })) return false;
    }
    if (const auto error = Error()) std::rethrow_exception(error);
    return true;
}

Task<> WhenAll(std::vector<AnyTask> tasks) {
    struct Group {
        std::atomic<size_t> left;
        std::vector<AnyTask> tasks;
        TaskSource<> source;

        void CountDown() {
            if (--left > 0) return;
            std::vector<std::exception_ptr> errors;
            for (const AnyTask& task : tasks) {
                if (task.Error()) errors.push_back(task.Error());
            }
            if (errors.empty()) {
                source.TrySetResult();
            } else {
                source.TrySetError(AggregateError(std::move(errors)).ToPointer());
            }
        }
    };
    const auto group = std::make_shared<Group>();
    group->left = tasks.size() + 1;
    group->tasks = tasks;
    for (const AnyTask& task : tasks) task.OnCompleted([group] { group->CountDown(); });
    group->CountDown();
    return group->source.GetTask();
}

void Detach(const AnyTask& task) {
    task.OnCompleted([task, context = SynchronizationContext::Current()] {
        const std::exception_ptr error = task.Error();
        if (!error) return;
        if (context) {
            context->Post([error] { std::rethrow_exception(error); });
        } else {
            Journal::Record(error, "a detached task");
        }
    });
}

// --- Delays, which share one thread ---

namespace {

class Timers {
  public:
    Task<> Add(milliseconds time, CancellationToken token) {
        const TaskSource<> source;
        std::lock_guard lock(_mutex);
        _waiting.emplace(Clock::now() + time, Waiting{source, token, {}});
        if (!_started) {
            _started = true;
            std::thread([this] { Run(); }).detach();
        }
        _changed.notify_one();
        return source.GetTask();
    }

  private:
    struct Waiting {
        TaskSource<> source;
        CancellationToken token;
        RealTimeWork work;
    };

    void Run() {
        std::unique_lock lock(_mutex);
        while (true) {
            std::vector<Waiting> ended;
            const auto now = Clock::now();
            for (auto i = _waiting.begin(); i != _waiting.end();) {
                if (i->first > now && !i->second.token.IsCancelled()) {
                    ++i;
                    continue;
                }
                ended.push_back(i->second);
                i = _waiting.erase(i);
            }
            if (!ended.empty()) {
                lock.unlock();
                for (const Waiting& waiting : ended) {
                    if (waiting.token.IsCancelled()) {
                        waiting.source.TrySetCancelled();
                    } else {
                        waiting.source.TrySetResult();
                    }
                }
                ended.clear();
                lock.lock();
            } else if (_waiting.empty()) {
                _changed.wait(lock);
            } else {
                // Poll the tokens, because they notify nobody when they are cancelled.
                _changed.wait_until(lock, std::min(_waiting.begin()->first, now + milliseconds(50)));
            }
        }
    }

    std::mutex _mutex;
    std::condition_variable _changed;
    std::multimap<Clock::time_point, Waiting> _waiting;
    bool _started = false;
};

}  // namespace

Task<> Delay(milliseconds time, CancellationToken token) {
    static Timers* const timers = new Timers;  // its thread outlives the statics
    return timers->Add(time, token);
}

// --- Schedulers ---

bool TaskScheduler::TryExecuteTask(const ScheduledTask& task) {
    Detail::ScheduledWork& work = *task._work;
    if (work.started.exchange(true)) return false;
    if (work.token.IsCancelled()) {
        work.Cancel();
    } else {
        work.Run();
    }
    return true;
}

namespace {

class PoolScheduler final : public TaskScheduler {
  public:
    void QueueTask(const ScheduledTask& task) override {
        ThreadPool::Queue([task] { TryExecuteTask(task); });
    }
    bool TryExecuteTaskInline(const ScheduledTask& task, bool wasQueued) override {
        return ThreadPool::IsWorker() && TryExecuteTask(task);
    }
    std::vector<ScheduledTask> GetScheduledTasks() override { return {}; }
};

}  // namespace

TaskScheduler& TaskScheduler::Default() {
    static TaskScheduler* const scheduler = new PoolScheduler;
    return *scheduler;
}

}  // namespace Engine
