#include "tarnwick/service/ServiceClock.h"

#include <cstdlib>

#include "engine/system/DateTime.h"

namespace Vornhelm::Tarnwick {

std::int64_t ServiceClock::Now() {
    if (!_reading) return Engine::DateTime::Now();
    using std::chrono::milliseconds;
    return _reading->time + (Clock::now() - _reading->taken) / milliseconds(1);
}

std::int64_t ServiceClock::ToDevice(std::int64_t time) {
    // Chats use the time of messages to skip those already shown, so the offset must not change with each
    // reading. The service sends its own time in whole seconds, which arrive later on a slow network.
    constexpr std::int64_t maxError = 5000;
    const std::int64_t ahead = Engine::DateTime::Now() - Now();
    if (std::abs(ahead - _deviceOffset) > maxError) _deviceOffset = ahead;
    return time + _deviceOffset;
}

void ServiceClock::Set(std::optional<std::int64_t> now) {
    _reading = now ? std::optional(Reading{*now, Clock::now()}) : std::nullopt;
}

}  // namespace Vornhelm::Tarnwick
