#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

/// Measures the way to a server and back, with a datagram that it returns unchanged; the room servers do so.
class EchoRequest {
  public:
    /// How each datagram begins; the server tells it from other traffic by that.
    static constexpr std::string_view Mark = "PING";
    static constexpr size_t MaxSize = 32;  // bytes of a datagram

    /// Starts at once and lasts 2 s at most.
    EchoRequest(const std::string& host, int port);

    bool IsDone() const { return *_result != Running; }
    /// Negative when it failed, and as long as it is not done.
    int Milliseconds() const { return *_result; }

  private:
    static constexpr int Running = -2;
    std::shared_ptr<std::atomic<int>> _result = std::make_shared<std::atomic<int>>(Running);
};

}  // namespace Engine
