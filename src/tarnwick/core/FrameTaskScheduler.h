#pragma once

#include <deque>
#include <list>
#include <mutex>

#include "engine/runtime/Event.h"
#include "engine/runtime/TaskScheduler.h"

namespace Vornhelm::Tarnwick {

/// Keeps posted work until its owner pumps it, once per frame.
class FrameSynchronizationContext : public Engine::SynchronizationContext {
  public:
    explicit FrameSynchronizationContext(std::string name) : _name(std::move(name)) {}

    const std::string& Name() const { return _name; }

    /// The callback never runs inside this call, not even on the main thread.
    void Post(std::function<void()> callback) override;

    /// Raised at the start of the next pump. Each handler is called once and then removed.
    Engine::Event<> NextPump;
    void RaiseNextPump();

    /// Runs all posted work, including what that work posts itself. An error ends this; the rest waits for
    /// the next pump.
    void DrainCallbacks();

  private:
    const std::string _name;
    std::mutex _mutex;
    std::deque<std::function<void()>> _callbacks;
};

/// Runs tasks on the main thread, and then posted work, each in the order in which they were added.
class FrameTaskScheduler : public Engine::TaskScheduler {
  public:
    explicit FrameTaskScheduler(const std::string& name)
        : _name(name), _context(std::make_shared<FrameSynchronizationContext>(name)) {}

    const std::string& Name() const { return _name; }
    const std::shared_ptr<FrameSynchronizationContext>& Context() const { return _context; }

    void QueueTask(const Engine::ScheduledTask& task) override;
    /// Only succeeds where this scheduler's context is the current one.
    bool TryExecuteTaskInline(const Engine::ScheduledTask& task, bool wasQueued) override;
    std::vector<Engine::ScheduledTask> GetScheduledTasks() override;

    /// Runs everything that is waiting, with this scheduler's context as the current one. The context stays
    /// current afterwards.
    void Pump();

  private:
    void RunQueuedTasks();

    const std::string _name;
    const std::shared_ptr<FrameSynchronizationContext> _context;
    std::mutex _mutex;  // never held while a task runs
    std::list<Engine::ScheduledTask> _tasks;
};

}  // namespace Vornhelm::Tarnwick
