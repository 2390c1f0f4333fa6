#pragma once

#include <atomic>

namespace Engine {

/// Exists as long as something takes real time: work on another thread, a delay, a connection.
///
/// Without a window, a game driven by a script runs as fast as it can, but no faster than real time while one
/// of these exists: otherwise that work would never keep up.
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
