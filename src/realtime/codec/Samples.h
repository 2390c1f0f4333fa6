#pragma once

#include <array>
#include <map>

#include "engine/runtime/Bytes.h"

namespace Realtime {

/// Longer stream items are not packed: otherwise, packing would be a way around the limits.
inline constexpr size_t MaxSampleSize = 1 << 10;

/// Earlier items of a room's streams, which all its players know. Most new items resemble them, so only the
/// differences are sent, see DeltaPacking.h.
///
/// The server chooses the samples and sends them in order, so that everybody has the same ones. Two are kept
/// for each view: while a new one is on its way, the view's owner still packs with the previous one.
class Samples {
  public:
    /// Numbers start at 1.
    struct Sample {
        std::uint8_t number = 0;
        Engine::Bytes values;  // an encoded list
        std::uint64_t knownAt = 0;
    };
    /// The older one first.
    using OfView = std::array<Sample, 2>;

    /// Packed values, or plain ones if `sample` is 0.
    struct Item {
        std::uint8_t sample = 0;
        Engine::Bytes values;
    };

    void Add(std::int32_t view, std::uint8_t number, Engine::Bytes values, std::uint64_t now);
    void Forget(std::int32_t view) { _views.erase(view); }
    void Clear() { _views.clear(); }
    const std::map<std::int32_t, OfView>& Views() const { return _views; }

    /// Packs an item with the newest sample that should have reached the others. Items that would not get
    /// shorter stay plain, and so do those that are too long for a sample.
    Item Pack(std::int32_t view, Engine::ByteView values, std::uint64_t now) const;
    /// Returns false if the sample is not known yet, or no longer known. Throws if the item is invalid.
    bool Unpack(std::int32_t view, std::uint8_t sample, Engine::ByteView packed, Engine::Bytes& values) const;

  private:
    std::map<std::int32_t, OfView> _views;
};

}  // namespace Realtime
