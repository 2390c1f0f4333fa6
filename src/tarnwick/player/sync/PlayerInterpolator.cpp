#include "tarnwick/player/sync/PlayerInterpolator.h"

namespace Vornhelm::Tarnwick::Player {

PlayerInterpolator::SnapshotRef PlayerInterpolator::Interpolate(const SnapshotRef& a, const SnapshotRef& b,
                                                                float progress) {
    _result->Time = Lerp(a->Time, b->Time, progress);
    _result->Animation = _animation.Interpolate(a->Animation, b->Animation, progress);
    if (_visibility == OcclusionState::Visible) _result->Aim = _aim.Interpolate(a->Aim, b->Aim, progress);
    _result->Weaponry = _weaponry.Interpolate(a->Weaponry, b->Weaponry, progress);
    _result->Movement = _movement.Interpolate(a->Movement, b->Movement, progress);
    return _result;
}

}  // namespace Vornhelm::Tarnwick::Player
