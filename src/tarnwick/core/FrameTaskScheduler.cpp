#include "tarnwick/core/FrameTaskScheduler.h"

namespace Vornhelm::Tarnwick {

using Engine::ScheduledTask;

void FrameSynchronizationContext::Post(std::function<void()> callback) {
    std::lock_guard lock(_mutex);
    _callbacks.push_back(std::move(callback));
}

void FrameSynchronizationContext::RaiseNextPump() {
    const auto handlers = NextPump.Handlers();
    for (const auto& handler : handlers) handler();
    // Handlers added in the meantime wait for the next pump.
    for (const auto& handler : handlers) NextPump.Remove(handler);
}

void FrameSynchronizationContext::DrainCallbacks() {
    while (true) {
        std::unique_lock lock(_mutex);
        if (_callbacks.empty()) return;
        const auto callback = std::move(_callbacks.front());
        _callbacks.pop_front();
        lock.unlock();
        callback();
    }
}

void FrameTaskScheduler::QueueTask(const ScheduledTask& task) {
    std::lock_guard lock(_mutex);
    _tasks.push_back(task);
}

bool FrameTaskScheduler::TryExecuteTaskInline(const ScheduledTask& task, bool wasQueued) {
    if (Engine::SynchronizationContext::Current() != _context) return false;
    if (wasQueued) {
        std::lock_guard lock(_mutex);
        _tasks.remove(task);
    }
    return TryExecuteTask(task);
}

std::vector<ScheduledTask> FrameTaskScheduler::GetScheduledTasks() {
    std::lock_guard lock(_mutex);
    return {_tasks.begin(), _tasks.end()};
}

void FrameTaskScheduler::Pump() {
    Engine::SynchronizationContext::SetCurrent(_context);
    _context->RaiseNextPump();
    RunQueuedTasks();
    _context->DrainCallbacks();
}

void FrameTaskScheduler::RunQueuedTasks() {
    while (true) {
        std::unique_lock lock(_mutex);
        if (_tasks.empty()) return;
        const ScheduledTask task = _tasks.front();
        _tasks.pop_front();
        lock.unlock();
        if (!TryExecuteTask(task)) throw Engine::InvalidOperationError("a queued task had already been run");
    }
}

}  // namespace Vornhelm::Tarnwick
