#include "tarnwick/player/movement/CurvePlayer.h"

#include "tarnwick/player/movement/CurveRegistry.h"

namespace Vornhelm::Tarnwick::Player::Movement {

void CurvePlayer::Play(int32_t id, float duration, float time) {
    _parameters = CurveRegistry::Get(id);
    _duration = duration;
    _startTime = time;
}

void CurvePlayer::StartBlend(float blend, const CurveParameters& parameters, float from, float time) {
    _parameters = &parameters;
    _duration = parameters.Duration;
    _startTime = time;
    _blendFromValue = from;
    _blendBaseValue = ValueAt(0);
    _blendDuration = std::max(std::min(blend, _duration), 0.001f);
    _isBlending = true;
}
void CurvePlayer::StartBlendById(float blend, int32_t id, float time) {
    const float from = Evaluate(time);
    if (const CurveParameters* const parameters = CurveRegistry::Get(id))
        StartBlend(blend, *parameters, from, time);
}
void CurvePlayer::StartBlendOwn(float blend, float from, float time) {
    if (_parameters) StartBlend(blend, *_parameters, from, time);
}

float CurvePlayer::Evaluate(float time) {
    const float value = _duration > 0 ? ValueAt((time - _startTime) / _duration) : EndValue();
    if (!_isBlending) return value;
    const float factor = std::min((time - _startTime) / _blendDuration, 1.f);
    _isBlending = std::abs(factor - 1) >= 0.001f;
    return Lerp(_blendFromValue + (value - _blendBaseValue), value, factor);
}

float CurvePlayer::PeekAt(float position, float time) {
    const float progress = Progress(time);
    Seek(position, time);
    const float value = Evaluate(time);
    Seek(progress, time);
    return value;
}

float CurvePlayer::Progress(float time) const {
    return _duration > 0 ? std::min((time - _startTime) / _duration, 1.f) : 1;
}

}  // namespace Vornhelm::Tarnwick::Player::Movement
