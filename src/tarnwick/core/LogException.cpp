#include "tarnwick/core/LogException.h"

#include <deque>
#include <mutex>

#include "engine/scene/World.h"
#include "tarnwick/core/MainThreadScheduler.h"

namespace Vornhelm::Tarnwick {

FIELDS(LogException)

namespace {

struct Pending {
    std::mutex mutex;
    std::deque<std::exception_ptr> errors;
};
Pending& Shared() {
    static Pending* const pending = new Pending;
    return *pending;
}

}  // namespace

Ref<LogException> LogException::Instance() {
    if (!_instance) _instance = SceneObject::CreateWith<LogException>("LogException");
    return _instance;
}

void LogException::Report(std::exception_ptr error) {
    {
        std::lock_guard lock(Shared().mutex);
        Shared().errors.push_back(std::move(error));
    }
    // Scene objects can only be created on the main thread.
    if (World::Exists()) {
        Instance();
    } else {
        MainThreadScheduler::UpdateScheduler().Context()->Post([] { Instance(); });
    }
}

void LogException::EachFrame() {
    std::exception_ptr error;
    {
        std::lock_guard lock(Shared().mutex);
        if (Shared().errors.empty()) return;
        error = Shared().errors.front();
        Shared().errors.pop_front();
    }
    std::rethrow_exception(error);
}

void LogException::WhenDestroyed() {
    _instance = nullptr;
}

}  // namespace Vornhelm::Tarnwick
