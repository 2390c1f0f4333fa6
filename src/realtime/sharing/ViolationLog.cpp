#include "realtime/sharing/ViolationLog.h"

#include <mutex>

#include "engine/runtime/Journal.h"
#include "engine/runtime/RateLimit.h"

namespace Realtime {

void LogViolation(std::string_view text) {
    static std::mutex mutex;
    static Engine::RateLimit pace(0.1, 100);
    const std::lock_guard lock(mutex);
    if (pace.Take(Engine::SteadyTime())) Engine::Journal::Info(text);
}

}  // namespace Realtime
