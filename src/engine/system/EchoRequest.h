#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

/// Measures the way to a room server and back, with a datagram that the server returns unchanged.
class EchoRequest {
  public:
    static constexpr int RoomServerPort = 5055;
    /// How each datagram begins; the server tells it from other traffic by that. It has 32 bytes at most.
    static constexpr std::string_view Mark = "PING";
    static constexpr size_t MaxSize = 32;

    /// Starts at once and lasts 2 s at most.
    explicit EchoRequest(const std::string& host, int port = RoomServerPort);

    bool IsDone() const { return *_result != Running; }
    /// Negative when it failed, and as long as it is not done.
    int Milliseconds() const { return *_result; }

  private:
    static constexpr int Running = -2;
    std::shared_ptr<std::atomic<int>> _result = std::make_shared<std::atomic<int>>(Running);
};

}  // namespace Engine
