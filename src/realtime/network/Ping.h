#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "realtime/Limits.h"

struct _ENetHost;

namespace Realtime {

/// Measures the way to a room service and back without connecting to it.
class Ping {
  public:
    /// Starts at once, in the background.
    explicit Ping(const std::string& address, std::uint16_t port = DefaultPort);

    bool IsDone() const { return _milliseconds->load() != running; }
    /// Milliseconds there and back, once it is done; negative when no answer came.
    int Time() const { return _milliseconds->load(); }

    /// For the server: sends back what its host has just received, if that was a ping.
    static bool Answer(_ENetHost& host);

  private:
    static constexpr int running = -2, failed = -1;
    std::shared_ptr<std::atomic<int>> _milliseconds = std::make_shared<std::atomic<int>>(running);
};

}  // namespace Realtime
