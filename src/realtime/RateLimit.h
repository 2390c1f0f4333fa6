#pragma once

#include <algorithm>
#include <cstdint>

namespace Realtime {

/// Allows so much a second, and `burst` at once after a pause: messages, or bytes. Times are in ms.
class RateLimit {
  public:
    RateLimit(double perSecond, double burst) : RateLimit(perSecond, burst, burst) {}
    RateLimit(double perSecond, double burst, double atFirst)
        : _perSecond(perSecond), _burst(burst), _left(atFirst) {}

    /// False when there is too little left; then nothing is taken.
    bool Take(std::uint64_t now, double amount = 1) {
        if (!Has(now, amount)) return false;
        _left -= amount;
        return true;
    }
    bool Has(std::uint64_t now, double amount = 1) {
        if (_last == 0) _last = now;
        _left = std::min(_burst, _left + double(now - _last) * _perSecond / 1000);
        _last = now;
        return _left >= amount;
    }

  private:
    double _perSecond, _burst, _left;
    std::uint64_t _last = 0;
};

}  // namespace Realtime
