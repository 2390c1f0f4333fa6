#pragma once

#include <array>
#include <map>

#include "engine/runtime/Bytes.h"

namespace Realtime {

/// Longer stream items are not packed, so nobody can say more by packing than he may say anyway.
inline constexpr size_t MaxSampleSize = 1 << 10;

/// What all players of a room know of its streams. Most items are like one that came a second ago: only what
/// is new in them travels, see Likeness.h.
///
/// The server chooses the samples and tells them in order, so all have the same ones. Two of each view are
/// kept: while a new one is on its way, its owner still packs by the last.
class Samples {
  public:
    /// Numbers begin with 1.
    struct Sample {
        std::uint8_t number = 0;
        Engine::Bytes values;  // an encoded list
        std::uint64_t knownAt = 0;
    };
    /// The older one first.
    using OfView = std::array<Sample, 2>;

    /// Values that are packed, or that stand as they are when `sample` is 0.
    struct Item {
        std::uint8_t sample = 0;
        Engine::Bytes values;
    };

    void Add(std::int32_t view, std::uint8_t number, Engine::Bytes values, std::uint64_t now);
    void Forget(std::int32_t view) { _views.erase(view); }
    void Clear() { _views.clear(); }
    const std::map<std::int32_t, OfView>& Views() const { return _views; }

    /// Packs an item by the newest sample that has reached the others by now. What that does not make shorter
    /// stays as it is, and so do items that are no good as samples.
    Item Pack(std::int32_t view, Engine::ByteView values, std::uint64_t now) const;
    /// False when that sample is not known: not yet, or not any more. Raises when the item makes no sense.
    bool Unpack(std::int32_t view, std::uint8_t sample, Engine::ByteView packed, Engine::Bytes& values) const;

  private:
    std::map<std::int32_t, OfView> _views;
};

}  // namespace Realtime
