#pragma once

#include <array>
#include <vector>

#include "engine/data/Message.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player::Aim {

/// Values of some parameters at up to 19 moments. Aims change more often than snapshots are sent, so each
/// snapshot brings all of them since the one before.
class FloatArrayParameterBuffer {
  public:
    static constexpr int Capacity = 20;

    /// A new buffer has one sample, all zero, until it is cleared.
    explicit FloatArrayParameterBuffer(int parameterCount) : _parameters(size_t(parameterCount)) {}

    // --- Filling ---

    /// The next moment; its values follow by SetValue. The 20th one forgets all others.
    void AddSample(float time);
    /// Without a sample, or for a parameter that there is not, it records an error.
    void SetValue(int parameter, float value);
    void ClearSamples() { _last = -1; }

    // --- Reading ---

    int SampleCount() const { return _last + 1; }
    std::vector<float> CopyTimes() const { return Copy(_times); }
    /// IndexOutOfRangeError for a parameter that there is not.
    std::vector<float> CopyParameter(int parameter) const;

    // --- What travels: the count, the values of each parameter, the times. Equal values go as one. ---

    void WriteSamples(MessageWriter& writer) const;
    /// OutOfRangeError for more samples than fit.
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
