#pragma once

#include <atomic>

namespace Engine {

/// Lives as long as something goes on that takes real time: work of another thread, a delay, a connection.
///
/// A game that is played by a script runs as fast as it can, but no faster than the clock on the wall while
/// one of these exists: the others would never keep up.
class RealTimeWork {
  public:
    RealTimeWork() { ++_count; }
    RealTimeWork(const RealTimeWork&) : RealTimeWork() {}
    RealTimeWork& operator=(const RealTimeWork&) = default;
    ~RealTimeWork() { --_count; }

    static bool Exists() { return _count > 0; }

  private:
    inline static std::atomic<int> _count = 0;
};

}  // namespace Engine
