#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace Realtime {

/// Derives the server's time from answers that contain it. Times are in ms.
///
/// Uses the one of the last ten answers that had the shortest round trip, because its time is the most
/// accurate.
class ServerClock {
  public:
    /// Forgets all answers: another server has another clock.
    void Reset() { *this = ServerClock(); }

    /// `sentAt` is only the lower half of the time of sending.
    void AddAnswer(std::uint32_t sentAt, std::uint64_t serverTime, std::uint64_t receivedAt);
    /// Adjusts the clock to the answers. Call it every frame. During a match, corrections are spread over
    /// time, so that the clock never runs backwards.
    void Adjust(std::uint64_t now, bool inMatch);

    std::uint64_t Time(std::uint64_t now) const { return now + _offset; }
    /// The smoothed round-trip time in ms.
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
