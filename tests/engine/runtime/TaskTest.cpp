#include "engine/runtime/Task.h"

#include <gtest/gtest.h>

#include <deque>
#include <thread>

#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"
#include "engine/runtime/TaskScheduler.h"
#include "engine/runtime/ThreadPool.h"

using namespace Engine;
using namespace std::chrono_literals;

namespace {

/// Runs posted work when the test says so.
class ManualContext : public SynchronizationContext {
  public:
    void Post(std::function<void()> callback) override {
        std::lock_guard lock(_mutex);
        _queue.push_back(std::move(callback));
    }
    int Pump() {
        int count = 0;
        for (;; count++) {
            std::unique_lock lock(_mutex);
            if (_queue.empty()) return count;
            auto callback = std::move(_queue.front());
            _queue.pop_front();
            lock.unlock();
            callback();
        }
    }

  private:
    std::mutex _mutex;
    std::deque<std::function<void()>> _queue;
};

class TaskTest : public testing::Test {
  protected:
    TaskTest() { SynchronizationContext::SetCurrent(context); }
    ~TaskTest() override { SynchronizationContext::SetCurrent(nullptr); }
    std::shared_ptr<ManualContext> context = std::make_shared<ManualContext>();
};

Task<int> AddOne(Task<int> number, std::vector<std::string>* log) {
    log->push_back("before");
    const int result = co_await number + 1;
    log->push_back("after");
    co_return result;
}

}  // namespace

TEST_F(TaskTest, ContinuesImmediatelyAfterACompletedTask) {
    std::vector<std::string> log;
    const Task<int> task = AddOne(Task<int>::FromResult(1), &log);
    EXPECT_EQ(log.size(), 2u);
    EXPECT_EQ(task.GetResult(), 2);
}

TEST_F(TaskTest, ContinuesThroughTheContextNeverInsideTheCompletion) {
    std::vector<std::string> log;
    const TaskSource<int> source;
    const Task<int> task = AddOne(source.GetTask(), &log);
    std::thread([&] { source.TrySetResult(41); }).join();
    EXPECT_EQ(log, std::vector<std::string>{"before"});
    EXPECT_EQ(context->Pump(), 1);
    EXPECT_EQ(task.GetResult(), 42);
}

TEST_F(TaskTest, ContinuesOnTheCompletingThreadWithoutAContext) {
    SynchronizationContext::SetCurrent(nullptr);
    std::vector<std::string> log;
    const TaskSource<int> source;
    const Task<int> task = AddOne(source.GetTask(), &log);
    source.TrySetResult(1);
    EXPECT_EQ(log.size(), 2u);
    EXPECT_FALSE(source.TrySetResult(2));
    EXPECT_EQ(task.GetResult(), 2);
}

TEST_F(TaskTest, CanAwaitAfterCatchingAnError) {
    const auto flow = [](Task<> failing, Task<int> fallback) -> Task<int> {
        std::exception_ptr error;
        try {
            co_await failing;
        } catch (const KeyNotFoundError&) {
            error = std::current_exception();
        }
        co_return error ? co_await fallback : 0;
    };
    EXPECT_EQ(
        flow(Task<>::FromError(KeyNotFoundError("x").ToPointer()), Task<int>::FromResult(7)).GetResult(), 7);
}

TEST_F(TaskTest, CoroutinesThatNothingCanResumeAreFreed) {
    const auto witness = std::make_shared<int>();
    const auto flow = [](Task<> never, std::shared_ptr<int> held) -> Task<> {
        const auto local = held;
        co_await never;
    };
    {
        const TaskSource<> source;
        const Task<> task = flow(source.GetTask(), witness);
        EXPECT_EQ(witness.use_count(), 3);
    }
    EXPECT_EQ(witness.use_count(), 1);
}

TEST_F(TaskTest, FailuresOfDetachedTasksAreThrownInTheirContext) {
    const TaskSource<> source;
    Detach(source.GetTask());
    source.TrySetError(KeyNotFoundError("x").ToPointer());
    EXPECT_THROW(context->Pump(), KeyNotFoundError);

    SynchronizationContext::SetCurrent(nullptr);
    Detach(Task<>::FromError(KeyNotFoundError("y").ToPointer()));
    ASSERT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(TaskTest, WaitingForAllEndsWithTheLastAndReportsEveryFailure) {
    const TaskSource<> slow;
    const Task<> all = WhenAll({Task<>::FromError(KeyNotFoundError("x").ToPointer()), slow.GetTask()});
    EXPECT_FALSE(all.IsCompleted());
    slow.TrySetCancelled();
    try {
        all.Wait();
        FAIL();
    } catch (const AggregateError& error) {
        ASSERT_EQ(error.Errors().size(), 2u);
        EXPECT_THROW(std::rethrow_exception(error.Errors()[0]), KeyNotFoundError);
    }
}

TEST_F(TaskTest, ACancelledTokenPreventsATaskFromStartingAndEndsADelay) {
    CancellationSource source;
    source.Cancel();
    bool ran = false;
    EXPECT_TRUE(RunOnPool([&] { ran = true; }, source.Token()).IsCancelled());
    EXPECT_FALSE(ran);
    EXPECT_THROW(Delay(1h, source.Token()).Wait(), OperationCancelledError);
    EXPECT_TRUE(Delay(1ms).Wait(10s));
}

TEST_F(TaskTest, WorkThatTakesRealTimeIsTracked) {
    EXPECT_FALSE(RealTimeWork::Exists());
    TaskSource<> source;
    ThreadPool::Queue([=] { source.GetTask().Wait(); });
    EXPECT_TRUE(RealTimeWork::Exists());
    source.TrySetResult();
    while (RealTimeWork::Exists()) std::this_thread::sleep_for(1ms);
    CancellationSource end;
    const Task<> delay = Delay(1h, end.Token());
    EXPECT_TRUE(RealTimeWork::Exists());
    end.Cancel();
    EXPECT_THROW(delay.Wait(), OperationCancelledError);
    while (RealTimeWork::Exists()) std::this_thread::sleep_for(1ms);
}

TEST_F(TaskTest, ThePoolGrowsWhileItsWorkersAreBlocked) {
    const TaskSource<> gate;
    std::vector<AnyTask> blocked;
    for (int i = 0; i < 40; i++) blocked.push_back(RunOnPool([&] { gate.GetTask().Wait(); }));
    const Task<> last = RunOnPool([&] { gate.TrySetResult(); });
    EXPECT_TRUE(last.Wait(30s));
    WhenAll(blocked).Wait();
}
