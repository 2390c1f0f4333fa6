#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace Realtime {

/// Tells the server's time from answers that carry it. Times are in ms.
///
/// The answer with the shortest way there and back of the last ten counts, for it says most about the moment
/// at which the server wrote it.
class ServerClock {
  public:
    /// Forgets all answers: another server, another clock.
    void Reset() { *this = ServerClock(); }

    /// Of the time of sending, only the lower half has travelled.
    void AddAnswer(std::uint32_t sentAt, std::uint64_t serverTime, std::uint64_t receivedAt);
    /// Follows what the answers say. To be called every frame. During a match the corrections are spread over
    /// time, so that the clock never runs backwards.
    void Adjust(std::uint64_t now, bool inMatch);

    std::uint64_t Time(std::uint64_t now) const { return now + _offset; }
    /// Milliseconds there and back, smoothed.
    int RoundTrip() const { return int(_roundTrip + 0.5); }

  private:
    struct Answer {
        std::uint32_t roundTrip = 0;
        std::uint64_t offset = 0;
    };
    const Answer& Best() const;

    std::array<Answer, 10> _answers;
    size_t _count = 0;
    double _roundTrip = 0;
    std::uint64_t _offset = 0;
    std::uint64_t _adjustedAt = 0;
};

}  // namespace Realtime
