#include "realtime/client/ServerClock.h"

#include <algorithm>
#include <cstdlib>

namespace Realtime {

void ServerClock::AddAnswer(std::uint32_t sentAt, std::uint64_t serverTime, std::uint64_t receivedAt) {
    const std::uint32_t roundTrip = std::uint32_t(receivedAt) - sentAt;
    const Answer answer{roundTrip, serverTime + roundTrip / 2 - receivedAt};
    if (_count > 0) {
        // Each answer is off by at most half its round trip. If older ones are further behind than that, this
        // device's clock has stood still for a while: they no longer apply, and the time jumps ahead.
        constexpr std::uint32_t drift = 50;
        const auto ahead =
            std::min(std::int64_t(answer.offset - Best().offset), std::int64_t(answer.offset - _offset));
        if (ahead > std::int64_t((roundTrip + Best().roundTrip) / 2 + drift)) _count = 0;
    }
    _roundTrip = _count == 0 ? roundTrip : _roundTrip + (roundTrip - _roundTrip) / 4;
    _answers[_count % _answers.size()] = answer;
    if (_count++ == 0) {
        _offset = answer.offset;
        _adjustedAt = receivedAt;
    }
}

const ServerClock::Answer& ServerClock::Best() const {
    const auto last = _answers.begin() + std::ptrdiff_t(std::min(_count, _answers.size()));
    return *std::ranges::min_element(_answers.begin(), last, {}, &Answer::roundTrip);
}

void ServerClock::Adjust(std::uint64_t now, bool inMatch) {
    if (_count == 0) return;
    const auto error = std::int64_t(Best().offset - _offset);
    const auto maxStep = std::int64_t(now - _adjustedAt) / 10;
    if (inMatch && maxStep <= 0) return;
    _adjustedAt = now;
    _offset += std::uint64_t(inMatch ? std::clamp(error, -maxStep, maxStep) : error);
}

}  // namespace Realtime
