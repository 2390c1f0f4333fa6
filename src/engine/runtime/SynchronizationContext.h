#pragma once

#include <functional>
#include <memory>

namespace Engine {

/// Where code continues after it has waited. Each thread has one current context or none; a task that awaits
/// on a thread resumes through the context that was current there.
class SynchronizationContext {
  public:
    virtual ~SynchronizationContext() = default;

    /// Runs the callback later, never inside this call. Any thread may post. The base uses the thread pool.
    virtual void Post(std::function<void()> callback);

    static const std::shared_ptr<SynchronizationContext>& Current();
    static void SetCurrent(std::shared_ptr<SynchronizationContext> context);
};

}  // namespace Engine
