#pragma once

#include "tarnwick/player/movement/CurveParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Lets a value follow a curve over time, and go over smoothly into another one. All operations that take a
/// time take the present one, in seconds on any clock.
///
/// It keeps no copy of a curve: that has to live as long as it is played.
class CurvePlayer {
  public:
    // --- Which curve ---

    /// From its beginning, in so many seconds, whatever its own duration is. A blend goes on.
    void Play(int32_t id, float duration, float time);
    /// From its beginning, in its own duration. For `blend` seconds, but no longer than the curve lasts, the
    /// value goes over from `from`, which moves along with the curve.
    void StartBlend(float blend, const CurveParameters& parameters, float from, float time);
    /// From the present value.
    void StartBlendById(float blend, int32_t id, float time);
    /// The same curve once more.
    void StartBlendOwn(float blend, float from, float time);

    // --- The value ---

    float Evaluate(float time);
    /// Where the curve ends.
    float EndValue() const { return ValueAt(1); }
    /// At another position, 0 to 1, without going there. Who is past the end is at the end afterwards.
    float PeekAt(float position, float time);

    // --- The way ---

    /// At most 1; below 0 before its beginning.
    float Progress(float time) const;
    void Seek(float position, float time) { _startTime = time - _duration * position; }
    bool IsFinished(float time) const { return _duration < time - _startTime; }
    bool IsBlending() const { return _isBlending; }

  private:
    float ValueAt(float position) const {
        return _parameters ? _parameters->Curve.Evaluate(position) * _parameters->Scale : 0;
    }

    const CurveParameters* _parameters = nullptr;  // without one the value is 0
    float _startTime = 0;
    float _duration = 0;

    bool _isBlending = false;
    float _blendDuration = 0;
    float _blendFromValue = 0;
    float _blendBaseValue = 0;  // the curve's value at the beginning of the blend
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
