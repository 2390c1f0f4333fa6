#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>

namespace Engine {

/// Returns the time in ms since some fixed moment, for rate limits and durations.
inline std::uint64_t SteadyTime() {
    return std::uint64_t(std::chrono::steady_clock::now().time_since_epoch() / std::chrono::milliseconds(1));
}

/// Allows a certain amount per second of whatever is counted, such as messages or bytes. What is not used
/// accumulates up to `burst`, and can then be used at once. Times are in ms.
class RateLimit {
  public:
    /// Starts with the whole burst available.
    RateLimit(double perSecond, double burst) : RateLimit(perSecond, burst, burst, 0) {}
    /// Starts with less than the whole burst.
    RateLimit(double perSecond, double burst, double atFirst, std::uint64_t now)
        : _perSecond(perSecond), _burst(burst), _left(atFirst), _last(now) {}

    bool Has(std::uint64_t now, double amount = 1) {
        _left = std::min(_burst, _left + double(now - _last) * _perSecond / 1000);
        _last = now;
        return _left >= amount;
    }
    bool Take(std::uint64_t now, double amount = 1) {
        if (!Has(now, amount)) return false;
        _left -= amount;
        return true;
    }

    /// Uses up this amount, or all that is left if that is less.
    void Drain(std::uint64_t now, double amount) { _left = std::max(Left(now) - amount, 0.0); }
    double Left(std::uint64_t now) { return Has(now), _left; }
    /// Whether the whole burst is available.
    bool IsWhole(std::uint64_t now) const {
        return _left + double(now - _last) * _perSecond / 1000 >= _burst;
    }

  private:
    double _perSecond, _burst, _left;
    std::uint64_t _last;
};

}  // namespace Engine
