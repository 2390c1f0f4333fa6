#include "realtime/sharing/Complaint.h"

#include <mutex>

#include "engine/runtime/Journal.h"
#include "realtime/RateLimit.h"

namespace Realtime {

void Complain(std::string_view text) {
    static std::mutex mutex;
    static RateLimit pace(0.1, 100);
    const std::lock_guard lock(mutex);
    if (pace.Take(SteadyTime())) Engine::Journal::Info(text);
}

}  // namespace Realtime
