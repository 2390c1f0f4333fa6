#include "realtime/codec/Samples.h"

#include <algorithm>
#include <utility>

#include "realtime/codec/DeltaPacking.h"

namespace Realtime {

namespace {

/// How long a new sample may travel, in ms: by then, even one that was lost should have arrived with the
/// second or third attempt.
constexpr std::uint64_t TravelTime = 250;

}  // namespace

void Samples::Add(std::int32_t view, std::uint8_t number, Engine::Bytes values, std::uint64_t now) {
    OfView& samples = _views[view];
    if (samples[1].number == number) return;  // already received on entering the room
    samples[0] = std::exchange(samples[1], {number, std::move(values), now});
}

Samples::Item Samples::Pack(std::int32_t view, Engine::ByteView values, std::uint64_t now) const {
    const Item plain{0, {values.begin(), values.end()}};
    const auto found = _views.find(view);
    if (found == _views.end() || values.size() > MaxSampleSize) return plain;
    const OfView& samples = found->second;
    const Sample& sample = samples[now - samples[1].knownAt >= TravelTime ? 1 : 0];
    if (sample.number == 0) return plain;
    Engine::Bytes packed = PackDelta(sample.values, values);
    if (packed.size() >= values.size()) return plain;
    return {sample.number, std::move(packed)};
}

bool Samples::Unpack(std::int32_t view, std::uint8_t sample, Engine::ByteView packed,
                     Engine::Bytes& values) const {
    if (sample == 0) {
        values.assign(packed.begin(), packed.end());
        return true;
    }
    const auto found = _views.find(view);
    if (found == _views.end()) return false;
    const auto known = std::ranges::find(found->second, sample, &Sample::number);
    if (known == found->second.end()) return false;
    values = UnpackDelta(known->values, packed, MaxSampleSize);
    return true;
}

}  // namespace Realtime
