#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

/// Measures the round-trip time to a server with a datagram that it returns unchanged, as the room servers
/// do.
class EchoRequest {
  public:
    /// The beginning of each datagram, by which the server recognises it.
    static constexpr std::string_view Mark = "PING";
    static constexpr size_t MaxSize = 32;  // bytes of a datagram

    /// Starts immediately. Waits at most 2 s for the answer, but finding the host's address can take longer.
    EchoRequest(const std::string& host, int port);

    bool IsDone() const { return *_result != Running; }
    /// Negative until it is done, and if it has failed.
    int Milliseconds() const { return *_result; }

  private:
    static constexpr int Running = -2;
    std::shared_ptr<std::atomic<int>> _result = std::make_shared<std::atomic<int>>(Running);
};

}  // namespace Engine
