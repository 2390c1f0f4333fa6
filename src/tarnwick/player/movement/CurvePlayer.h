#pragma once

#include "tarnwick/player/movement/CurveParameters.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// Makes a value follow a curve over time, and blend smoothly into another curve. `time` is always the
/// current time, in seconds on any clock.
///
/// Curves are not copied: a curve has to live as long as it is played.
class CurvePlayer {
  public:
    // --- Which curve ---

    /// Plays the curve from its beginning in `duration` seconds, whatever its own duration is. A running
    /// blend starts again.
    void Play(int32_t id, float duration, float time);
    /// Plays the curve from its beginning, in its own duration. The value starts at `from` and blends into
    /// the curve within `blend` seconds, or within the curve's duration if that is shorter. Meanwhile, `from`
    /// moves along with the curve.
    void StartBlend(float blend, const CurveParameters& parameters, float from, float time);
    /// Blends from the current value.
    void StartBlendById(float blend, int32_t id, float time);
    /// Restarts the current curve.
    void StartBlendOwn(float blend, float from, float time);

    // --- The value ---

    float Evaluate(float time);
    /// The value at the end of the curve.
    float EndValue() const { return ValueAt(1); }
    /// Returns the value at a position from 0 to 1. The curve keeps its own position, but the call may end a
    /// blend.
    float PeekAt(float position, float time);

    // --- The position on the curve ---

    /// At most 1; negative before the curve begins.
    float Progress(float time) const;
    void Seek(float position, float time) { _startTime = time - _duration * position; }
    bool IsFinished(float time) const { return _duration < time - _startTime; }
    bool IsBlending() const { return _isBlending; }

  private:
    float ValueAt(float position) const {
        return _parameters ? _parameters->Curve.Evaluate(position) * _parameters->Scale : 0;
    }

    const CurveParameters* _parameters = nullptr;  // null: the value is 0
    float _startTime = 0;
    float _duration = 0;

    bool _isBlending = false;
    float _blendDuration = 0;
    float _blendFromValue = 0;
    float _blendBaseValue = 0;  // the curve's value at the beginning of the blend
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
