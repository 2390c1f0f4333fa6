#include "realtime/server/Sampler.h"

#include <iterator>
#include <utility>

#include "realtime/Limits.h"

namespace Realtime {

namespace {

/// In ms. Fresher samples would cost as much as they save.
constexpr std::uint64_t Interval = 1000;
/// How long the first sample waits for those of the other views: most have sent an item by then.
constexpr std::uint64_t Collection = 100;
/// Per player. The game needs two at most: for the body and the voice.
constexpr std::ptrdiff_t MaxViews = 4;
constexpr int MaxGone = 1000;

}  // namespace

bool Sampler::Wants(const Wire::PackedStream& item, std::uint64_t now) const {
    if (item.group != 0) return false;  // samples are sent to everybody
    const auto& views = _samples.Views();
    const auto found = views.find(item.view);
    if (found == views.end()) {
        const std::int32_t owner = item.view / MaxViewIds;
        return std::distance(views.lower_bound(owner * MaxViewIds),
                             views.lower_bound((owner + 1) * MaxViewIds)) < MaxViews;
    }
    // A view whose items are sent plain although there is a sample gains nothing from a new one. All views
    // are due at the same time.
    return item.sample != 0 && now / Interval != found->second[1].knownAt / Interval;
}

void Sampler::HandleItem(const Wire::PackedStream& item, Engine::ByteView packed, std::uint64_t now) {
    if (!Wants(item, now)) return;
    Engine::Bytes values;
    if (!_samples.Unpack(item.view, item.sample, packed, values) || values.size() > MaxSampleSize) return;
    CheckList(values);
    const auto found = _samples.Views().find(item.view);
    const int last = found == _samples.Views().end() ? 0 : found->second[1].number;
    const auto number = std::uint8_t(last % 255 + 1);
    if (_newSamples.samples.empty()) _newSamplesSince = now;
    _newSamples.samples.push_back({item.view, number, item.sample, {packed.begin(), packed.end()}});
    _samples.Add(item.view, number, std::move(values), now);
}

void Sampler::Forget(std::int32_t view) {
    if (_samples.Views().contains(view)) ++_gone;
    _samples.Forget(view);
    std::erase_if(_newSamples.samples, [=](const auto& sample) { return sample.view == view; });
}

std::optional<Wire::StreamSamples> Sampler::TakeNewSamples(std::uint64_t now) {
    if (_newSamples.samples.empty() || now - _newSamplesSince < Collection) return {};
    if (_gone < MaxGone) return std::exchange(_newSamples, {});
    _gone = 0;
    _newSamples = {};
    return All();
}

Wire::StreamSamples Sampler::All() const {
    Wire::StreamSamples all{.replacesAll = true};
    for (const auto& [view, samples] : _samples.Views()) {
        for (const auto& [number, values, knownAt] : samples) {
            if (number != 0) all.samples.push_back({view, number, 0, values});
        }
    }
    return all;
}

}  // namespace Realtime
