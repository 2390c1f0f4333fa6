#pragma once

#include <chrono>
#include <cstdint>
#include <optional>

namespace Vornhelm::Tarnwick {

/// The time at the player service, in milliseconds since 1970. The device's own clock is only used until the
/// service has sent its time: it may be wrong by years, and may be corrected while the game runs.
class ServiceClock {
  public:
    static std::int64_t Now();
    /// Converts a time of the service to the device's clock, so that it fits among the device's own times.
    static std::int64_t ToDevice(std::int64_t time);

    /// Pass nullopt if the service's time is unknown.
    static void Set(std::optional<std::int64_t> now);

  private:
    using Clock = std::chrono::steady_clock;
    struct Reading {
        std::int64_t time;
        Clock::time_point taken;
    };
    static inline std::optional<Reading> _reading;
    static inline std::int64_t _deviceOffset = 0;
};

}  // namespace Vornhelm::Tarnwick
