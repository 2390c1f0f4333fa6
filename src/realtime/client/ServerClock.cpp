#include "realtime/client/ServerClock.h"

#include <algorithm>
#include <cstdlib>

namespace Realtime {

void ServerClock::AddAnswer(std::uint32_t sentAt, std::uint32_t serverTime, std::uint32_t receivedAt) {
    const std::uint32_t roundTrip = receivedAt - sentAt;
    _answers[_count % _answers.size()] = {roundTrip, serverTime + roundTrip / 2 - receivedAt};
    _roundTrip = _count == 0 ? roundTrip : _roundTrip + (roundTrip - _roundTrip) / 4;
    if (_count++ == 0) {
        _offset = BestOffset();
        _adjustedAt = receivedAt;
    }
}

std::uint32_t ServerClock::BestOffset() const {
    const auto last = _answers.begin() + std::ptrdiff_t(std::min(_count, _answers.size()));
    return std::min_element(_answers.begin(), last,
                            [](const Answer& a, const Answer& b) { return a.roundTrip < b.roundTrip; })
        ->offset;
}

void ServerClock::Adjust(std::uint32_t now, bool inMatch) {
    if (_count == 0) return;
    const auto error = std::int32_t(BestOffset() - _offset);
    const auto maxStep = std::int32_t(now - _adjustedAt) / 10;
    if (inMatch && maxStep <= 0) return;
    _adjustedAt = now;
    _offset += std::uint32_t(inMatch ? std::clamp(error, -maxStep, maxStep) : error);
}

}  // namespace Realtime
