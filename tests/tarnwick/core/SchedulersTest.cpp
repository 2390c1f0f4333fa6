#include "tarnwick/core/Awaiters.h"
#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/core/LogException.h"

using namespace Vornhelm::Tarnwick;

namespace {

std::string events;
std::string TakeEvents() {
    return std::exchange(events, {});
}

class Schedulers : public GameTest {
  protected:
    Schedulers() { events.clear(); }
};

Task<> Travel() {
    co_await Awaiters::Seconds(0);
    events += "pumped ";
    co_await Awaiters::WorkerThread();
    const bool left = !Awaiters::IsMainThread();
    co_await Awaiters::WorkerThread();
    co_await Awaiters::MainThread();
    events += left && Awaiters::IsMainThread() ? "back " : "lost ";
    co_await Awaiters::Seconds(0.02f);
    events += Awaiters::IsMainThread() ? "end" : "lost";
}

Routine Steps(int frames, bool fails) {
    for (int i = 0; i < frames; i++) co_yield Wait::Frame();
    events += "routine ";
    if (fails) throw KeyNotFoundError("x");
}

Task<> AwaitRoutine(Routine routine) {
    try {
        co_await routine;
        events += "awaited";
    } catch (const KeyNotFoundError&) {
        events += "failed";
    }
}

}  // namespace

TEST_F(Schedulers, RunPostedWorkInTheNextPumpIncludingWhatItPosts) {
    const auto context = MainThreadScheduler::UpdateScheduler().Context();
    context->Post([=] {
        events += "a";
        context->Post([] { events += "c"; });
    });
    context->Post([] { events += "b"; });
    EXPECT_EQ(TakeEvents(), "");
    Frame();
    EXPECT_EQ(TakeEvents(), "abc");
}

TEST_F(Schedulers, AFailingCallbackLeavesTheRestForTheNextPump) {
    const auto context = MainThreadScheduler::UpdateScheduler().Context();
    context->Post([] { throw KeyNotFoundError("x"); });
    context->Post([] { events += "b"; });
    Frame();
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    Frame();
    EXPECT_EQ(TakeEvents(), "b");
}

TEST_F(Schedulers, AHandlerAddedDuringAPumpWaitsForTheNextOne) {
    FrameSynchronizationContext context("test");
    context.NextPump.Add([&] {
        events += "1";
        context.NextPump.Add([] { events += "2"; });
    });
    context.RaiseNextPump();
    EXPECT_EQ(TakeEvents(), "1");
    context.RaiseNextPump();
    context.RaiseNextPump();
    EXPECT_EQ(TakeEvents(), "2");
}

TEST_F(Schedulers, RunTasksInTheNextPumpUnlessTheyHaveRunInline) {
    FrameTaskScheduler& scheduler = MainThreadScheduler::UpdateScheduler();
    const Task<> first = scheduler.Start([] { events += "1"; });
    const Task<> second = scheduler.Start([] { events += "2"; });
    EXPECT_EQ(scheduler.GetScheduledTasks().size(), 2u);
    const ScheduledTask last = scheduler.GetScheduledTasks()[1];
    std::thread([&] { EXPECT_FALSE(scheduler.TryExecuteTaskInline(last, true)); }).join();
    EXPECT_TRUE(scheduler.TryExecuteTaskInline(last, true));
    Frame();
    EXPECT_EQ(TakeEvents(), "21");
    EXPECT_TRUE(first.IsCompleted() && second.IsCompleted());
}

TEST_F(Schedulers, BringAwaitingCodeBackToTheMainThread) {
    const Task<> task = Travel();
    EXPECT_EQ(events, "");
    EXPECT_TRUE(RunUntil([&] { return task.IsCompleted(); }));
    EXPECT_EQ(TakeEvents(), "pumped back end");
}

TEST_F(Schedulers, WaitForProgramsAndDownloads) {
    const Process gone({"sh", "-c", "exit 3"});
    const auto early = Awaiters::WaitForExit(gone);
    const auto text = Awaiters::DownloadStringAsync("file:///etc/hostname");
    ASSERT_TRUE(RunUntil([&] { return early.IsCompleted() && text.IsCompleted() && gone.HasExited(); }));
    EXPECT_EQ(early.GetResult(), 3);
    EXPECT_TRUE(text.Error()) << "a local file was accepted as an address";
    const auto late = Awaiters::WaitForExit(gone);
    ASSERT_TRUE(RunUntil([&] { return late.IsCompleted(); }));
    EXPECT_EQ(late.GetResult(), 3);
}

TEST_F(Schedulers, RoutinesCanBeAwaitedAndPassOnTheirErrors) {
    const Task<> task = AwaitRoutine(Steps(0, false));
    EXPECT_EQ(TakeEvents(), "routine ");
    Frame();
    EXPECT_EQ(TakeEvents(), "awaited");
    const Task<> failing = AwaitRoutine(Steps(2, true));
    Frame(3);
    EXPECT_EQ(TakeEvents(), "routine failed");
    EXPECT_TRUE(task.IsCompleted() && failing.IsCompleted());
}

TEST_F(Schedulers, CodeThatAwaitsAnEndlessRoutineIsReleasedWithTheWorld) {
    Detach(AwaitRoutine(Steps(1'000'000, false)));  // the leak check would find anything left over
    Frame(2);
}

TEST_F(Schedulers, ReportedErrorsAreThrownOnePerFrame) {
    for (int i = 0; i < 2; i++) LogException::Report(KeyNotFoundError("x").ToPointer());
    std::thread([] { LogException::Report(KeyNotFoundError("y").ToPointer()); }).join();
    for (int i = 0; i < 3; i++) {
        Frame();
        EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    }
    Frame();
}
