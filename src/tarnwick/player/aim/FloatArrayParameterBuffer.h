#pragma once

#include <array>
#include <vector>

#include "engine/data/Message.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Aim {

/// The values of some parameters at up to 19 moments. Aims change more often than snapshots are sent, so each
/// snapshot contains all values since the previous one.
class FloatArrayParameterBuffer {
  public:
    static constexpr int Capacity = 20;

    /// A new buffer has one sample, all zero, until it is cleared.
    explicit FloatArrayParameterBuffer(int parameterCount) : _parameters(size_t(parameterCount)) {}

    // --- Filling ---

    /// Adds a moment, whose values are then set with SetValue. The 20th discards all others.
    void AddSample(float time);
    /// Records an error if there is no sample or no such parameter.
    void SetValue(int parameter, float value);
    void ClearSamples() { _last = -1; }

    // --- Reading ---

    int SampleCount() const { return _last + 1; }
    std::vector<float> CopyTimes() const { return Copy(_times); }
    /// Throws IndexOutOfRangeError if there is no such parameter.
    std::vector<float> CopyParameter(int parameter) const;

    // --- Format: the count, the values of each parameter, the times ---

    /// Writes a parameter's value only once if all samples have the same.
    void WriteSamples(MessageWriter& writer) const;
    /// Throws OutOfRangeError if there are more samples than fit.
    void ReadSamples(MessageReader& reader);

  private:
    using Values = std::array<float, Capacity>;

    bool AllEqual(const Values& values) const;
    std::vector<float> Copy(const Values& values) const {
        return {values.begin(), values.begin() + SampleCount()};
    }

    std::vector<Values> _parameters;
    Values _times{};
    int _last = 0;
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
