#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>

namespace Engine {

/// For limits of speed: ms since some moment.
inline std::uint64_t SteadyTime() {
    return std::uint64_t(std::chrono::steady_clock::now().time_since_epoch() / std::chrono::milliseconds(1));
}

/// Allows so much a second, and what was saved up during a pause at once, up to `burst`. Whatever is counted:
/// messages, bytes. Times are in ms.
class RateLimit {
  public:
    /// All of it may be used at once at the start.
    RateLimit(double perSecond, double burst) : RateLimit(perSecond, burst, burst, 0) {}
    /// Begins with less than can be saved up.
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

    /// Uses up as much as there is, up to this amount.
    void Drain(std::uint64_t now, double amount) { _left = Left(now) - std::min(_left, amount); }
    double Left(std::uint64_t now) { return Has(now), _left; }
    /// Nothing of it is used up.
    bool IsWhole(std::uint64_t now) const {
        return _left + double(now - _last) * _perSecond / 1000 >= _burst;
    }

  private:
    double _perSecond, _burst, _left;
    std::uint64_t _last;
};

}  // namespace Engine
