#include "tarnwick/player/animation/AnimationSnapshot.h"

namespace Vornhelm::Tarnwick::Player::Animation {
namespace {

AnimatorLayerState Blend(const AnimatorLayerState& a, const AnimatorLayerState& b, float progress) {
    const float between = b.Time - a.Time;
    AnimatorLayerState result = a;
    result.Time = Lerp(a.Time, b.Time, progress);
    float start = a.NormalizedTime, end = b.NormalizedTime;
    if (a.StateHash == b.StateHash) {
        result.InTransition = a.InTransition && result.Time < a.StateStartTime + a.TransitionDuration;
    } else if (result.Time > b.StateStartTime) {
        result = b;
        result.Time = Lerp(a.Time, b.Time, progress);
        result.InTransition = b.InTransition && result.Time < b.StateStartTime + b.TransitionDuration;
        start = end - between * b.NormalizedRate;
    } else {
        result.InTransition = false;
        end = start + between * a.NormalizedRate;
    }
    if (end < start) end += 1;  // the state has looped
    result.NormalizedTime = start + (end - start) * progress;
    return result;
}

}  // namespace

BodyAnimationInterpolator::SnapshotRef BodyAnimationInterpolator::Interpolate(const SnapshotRef& a,
                                                                              const SnapshotRef& b,
                                                                              float progress) {
    const AnimatorStateMessage &from = a->State, &to = b->State;
    *_result = *b;
    _result->Time = _result->State.Time = Lerp(a->Time, b->Time, progress);
    if (from.Layers.size() != to.Layers.size() || from.Floats.size() != to.Floats.size()) return _result;
    for (size_t i = 0; i < to.Layers.size(); i++) {
        _result->State.Layers[i] = Blend(from.Layers[i], to.Layers[i], progress);
    }
    for (size_t i = 0; i < to.Floats.size(); i++) {
        _result->State.Floats[i] = Lerp(from.Floats[i], to.Floats[i], progress);
    }
    return _result;
}

}  // namespace Vornhelm::Tarnwick::Player::Animation
