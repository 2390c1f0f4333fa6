#pragma once

#include <algorithm>
#include <chrono>
#include <utility>

namespace Servers {

/// Lets through `perSecond` events in the long run, and `burst` of them at once.
class RateLimit {
  public:
    RateLimit(double perSecond, double burst) : _perSecond(perSecond), _burst(burst), _credit(burst) {}

    bool Allows() {
        const auto now = Clock::now();
        const double seconds = std::chrono::duration<double>(now - std::exchange(_last, now)).count();
        _credit = std::min(_credit + seconds * _perSecond, _burst);
        if (_credit < 1) return false;
        _credit -= 1;
        return true;
    }

  private:
    using Clock = std::chrono::steady_clock;
    double _perSecond, _burst, _credit;
    Clock::time_point _last = Clock::now();
};

}  // namespace Servers
