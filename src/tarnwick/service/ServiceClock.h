#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

namespace Vornhelm::Tarnwick {

/// What time it is at the players' service, in milliseconds since 1970. The device's own clock may be wrong
/// by years, and may be set right while the game runs. It only counts until the service has said its time.
class ServiceClock {
  public:
    static std::int64_t Now();
    /// A moment of the service as this device's clock has shown it, to stand among times of its own.
    static std::int64_t ToDevice(std::int64_t time);

    /// None when nothing is known of it.
    static void Set(std::optional<std::int64_t> now);

  private:
    using Clock = std::chrono::steady_clock;
    struct Reading {
        std::int64_t time;
        Clock::time_point taken;
    };
    static inline std::optional<Reading> _reading;
    static inline std::int64_t _deviceIsAhead = 0;
};

}  // namespace Vornhelm::Tarnwick
