#include "tarnwick/service/ServiceClock.h"

#include "engine/system/DateTime.h"

namespace Vornhelm::Tarnwick {

std::int64_t ServiceClock::Now() {
    if (!_reading) return Engine::DateTime::Now();
    using std::chrono::milliseconds;
    return _reading->time + (Clock::now() - _reading->taken) / milliseconds(1);
}

std::int64_t ServiceClock::ToDevice(std::int64_t time) {
    using std::chrono::milliseconds, std::chrono::seconds;
    // In whole seconds: read twice, the difference is off by a millisecond, and chats tell their messages
    // apart by time.
    const auto ahead = std::chrono::round<seconds>(milliseconds(Engine::DateTime::Now() - Now()));
    return time + milliseconds(ahead).count();
}

void ServiceClock::Set(std::optional<std::int64_t> now) {
    _reading = now ? std::optional(Reading{*now, Clock::now()}) : std::nullopt;
}

}  // namespace Vornhelm::Tarnwick
