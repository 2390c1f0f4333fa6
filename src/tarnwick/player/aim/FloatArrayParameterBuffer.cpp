#include "tarnwick/player/aim/FloatArrayParameterBuffer.h"

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Player::Aim {

void FloatArrayParameterBuffer::AddSample(float time) {
    _last = _last < Capacity - 2 ? _last + 1 : 0;
    _times[size_t(_last)] = time;
}

void FloatArrayParameterBuffer::SetValue(int parameter, float value) {
    if (_last < 0 || parameter < 0 || parameter >= int(_parameters.size())) {
        Log::Of<FloatArrayParameterBuffer>().Error(
            Format("cannot set parameter {0} of the last of {1} samples", parameter, SampleCount()));
        return;
    }
    _parameters[size_t(parameter)][size_t(_last)] = value;
}

std::vector<float> FloatArrayParameterBuffer::CopyParameter(int parameter) const {
    if (parameter < 0 || parameter >= int(_parameters.size())) {
        throw IndexOutOfRangeError(Format("the samples have no parameter {0}", parameter));
    }
    return Copy(_parameters[size_t(parameter)]);
}

bool FloatArrayParameterBuffer::AllEqual(const Values& values) const {
    for (int i = 1; i < SampleCount(); i++) {
        if (!(std::abs(values[size_t(i)] - values[0]) <= 0.0001f)) return false;
    }
    return true;
}

void FloatArrayParameterBuffer::WriteSamples(MessageWriter& writer) const {
    writer.WriteInt32(SampleCount());
    if (SampleCount() == 0) return;
    for (const Values& values : _parameters) {
        const bool isOne = AllEqual(values);
        writer.WriteBool(isOne);
        for (int i = 0; i < (isOne ? 1 : SampleCount()); i++) writer.WriteFloat(values[size_t(i)]);
    }
    for (int i = 0; i < SampleCount(); i++) writer.WriteFloat(_times[size_t(i)]);
}

void FloatArrayParameterBuffer::ReadSamples(MessageReader& reader) {
    const int count = reader.ReadInt32();
    if (count < 0 || count > Capacity) throw OutOfRangeError(Format("invalid sample count: {0}", count));
    _last = count - 1;
    if (count == 0) return;
    for (Values& values : _parameters) {
        const bool isOne = reader.ReadBool();
        const float first = reader.ReadFloat();
        for (int i = 0; i < count; i++) values[size_t(i)] = isOne || i == 0 ? first : reader.ReadFloat();
    }
    for (int i = 0; i < count; i++) _times[size_t(i)] = reader.ReadFloat();
}

}  // namespace Vornhelm::Tarnwick::Player::Aim
