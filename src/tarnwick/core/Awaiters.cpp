#include "tarnwick/core/Awaiters.h"

#include <sstream>

#include "engine/math/Numbers.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/TaskScheduler.h"
#include "engine/runtime/ThreadPool.h"
#include "engine/scene/Clock.h"
#include "engine/system/Download.h"
#include "tarnwick/core/MainThreadScheduler.h"

namespace Vornhelm::Tarnwick {
namespace {

std::shared_ptr<FrameSynchronizationContext> CurrentFrameContext() {
    return std::dynamic_pointer_cast<FrameSynchronizationContext>(SynchronizationContext::Current());
}

/// Resumes in the context where it was created, after some real time.
class DelayAwaitable : public Awaitable {
  public:
    explicit DelayAwaitable(float seconds) : _context(SynchronizationContext::Current()), _seconds(seconds) {}
    bool IsCompleted() const override { return _seconds <= 0; }
    void OnCompleted(std::function<void()> continuation) override {
        const auto delay = Delay(std::chrono::milliseconds(ToInt32(_seconds * 1000)));
        delay.OnCompleted([context = _context, continuation = std::move(continuation)] {
            if (context) {
                context->Post(continuation);
            } else {
                ThreadPool::Queue(continuation);
            }
        });
    }

  private:
    const std::shared_ptr<SynchronizationContext> _context;
    const float _seconds;
};

class NextPumpAwaitable : public Awaitable {
  public:
    explicit NextPumpAwaitable(std::shared_ptr<FrameSynchronizationContext> context)
        : _context(std::move(context)) {}
    bool IsCompleted() const override { return false; }
    void OnCompleted(std::function<void()> continuation) override {
        _context->NextPump.Add([context = _context.get(), continuation = std::move(continuation)] {
            context->Post(continuation);
        });
    }

  private:
    const std::shared_ptr<FrameSynchronizationContext> _context;
};

/// Can be awaited any number of times.
class ContextSwitchAwaitable : public Awaitable {
  public:
    explicit ContextSwitchAwaitable(std::shared_ptr<FrameSynchronizationContext> context)
        : _context(std::move(context)) {}
    bool IsCompleted() const override { return !_context || SynchronizationContext::Current() == _context; }
    void OnCompleted(std::function<void()> continuation) override { _context->Post(std::move(continuation)); }

  private:
    const std::shared_ptr<FrameSynchronizationContext> _context;
};

/// Can be awaited any number of times.
class ThreadPoolSwitchAwaitable : public Awaitable {
  public:
    bool IsCompleted() const override { return !Awaiters::IsMainThread(); }
    void OnCompleted(std::function<void()> continuation) override {
        ThreadPool::Queue(std::move(continuation));
    }
};

class EngineOperationAwaitable : public Awaitable {
  public:
    explicit EngineOperationAwaitable(std::shared_ptr<Operation> operation)
        : _operation(std::move(operation)) {}
    bool IsCompleted() const override { return _operation->IsDone(); }
    void OnCompleted(std::function<void()> continuation) override {
        const AnyTask poller = MainThreadScheduler::UpdateScheduler().Start(
            [operation = _operation, continuation = std::move(continuation)] {
                return Poll(operation, continuation);
            });
        Detach(poller);
    }

  private:
    static Task<> Poll(std::shared_ptr<Operation> operation, std::function<void()> continuation) {
        while (!operation->IsDone()) co_await Awaiters::Seconds(0);
        continuation();
    }
    const std::shared_ptr<Operation> _operation;
};

}  // namespace

bool Awaiters::IsMainThread() {
    return std::this_thread::get_id() == MainThreadScheduler::MainThreadId();
}

void Awaiters::LogThread(std::string_view message) {
    if (IsMainThread()) {
        const auto context = CurrentFrameContext();
        const std::string name = context && !context->Name().empty() ? context->Name() : "no context";
        Journal::Info(Format("{0} [main thread, {1}, frame {2}]", message, name, Clock::FrameCount()));
    } else {
        std::ostringstream id;
        id << std::this_thread::get_id();
        Journal::Info(Format("{0} [thread {1}]", message, id.str()));
    }
}

AwaitableRef Awaiters::MainThread() {
    static const auto* const shared = new AwaitableRef(
        std::make_shared<ContextSwitchAwaitable>(MainThreadScheduler::UpdateScheduler().Context()));
    return *shared;
}

AwaitableRef Awaiters::WorkerThread() {
    static const auto* const shared = new AwaitableRef(std::make_shared<ThreadPoolSwitchAwaitable>());
    return *shared;
}

AwaitableRef Awaiters::Seconds(float seconds) {
    if (const auto context = CurrentFrameContext(); context && seconds <= 0) {
        return std::make_shared<NextPumpAwaitable>(context);
    }
    return std::make_shared<DelayAwaitable>(seconds);
}

AwaitableRef Awaiters::EngineOperation(std::shared_ptr<Operation> operation) {
    return std::make_shared<EngineOperationAwaitable>(std::move(operation));
}

Task<std::int32_t> Awaiters::WaitForExit(Process process) {
    const TaskSource<> exit;
    process.Exited().Add([=] { exit.TrySetResult(); });
    if (process.HasExited()) exit.TrySetResult();  // it may have ended before the handler was added
    co_await exit.GetTask();
    co_return process.ExitCode();
}

Task<std::string> Awaiters::DownloadStringAsync(std::string address, CancellationToken token) {
    return RunOnPool([=] { return DownloadText(address); }, token);
}
Task<Bytes> Awaiters::DownloadDataAsync(std::string address, CancellationToken token) {
    return RunOnPool([=] { return DownloadData(address); }, token);
}

}  // namespace Vornhelm::Tarnwick
