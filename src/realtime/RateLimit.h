#pragma once

#include <algorithm>
#include <cstdint>

namespace Realtime {

/// Allows so many things a second, and `burst` at once after a pause. Times are in ms.
class RateLimit {
  public:
    RateLimit(double perSecond, double burst) : _perSecond(perSecond), _burst(burst), _left(burst) {}

    bool Take(std::uint64_t now) {
        _left = std::min(_burst, _left + double(now - _last) * _perSecond / 1000);
        _last = now;
        if (_left < 1) return false;
        _left -= 1;
        return true;
    }

  private:
    double _perSecond, _burst, _left;
    std::uint64_t _last = 0;
};

}  // namespace Realtime
