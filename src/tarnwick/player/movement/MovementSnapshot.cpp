#include "tarnwick/player/movement/MovementSnapshot.h"

#include "tarnwick/player/aim/AngleMath.h"

namespace Vornhelm::Tarnwick::Player::Movement {

MovementInterpolator::SnapshotRef MovementInterpolator::Interpolate(const SnapshotRef& a,
                                                                    const SnapshotRef& b, float progress) {
    const auto result = std::make_shared<MovementSnapshot>();
    result->Time = Lerp(a->Time, b->Time, progress);
    result->Position = Vector3::Lerp(a->Position, b->Position, progress);
    result->ModelEuler = Aim::AngleMath::LerpAngles(a->ModelEuler, b->ModelEuler, progress);
    result->Velocity = Vector3::Lerp(a->Velocity, b->Velocity, progress);
    result->Events = b->Events;
    const MovementSnapshot& state = a->State != b->State && b->StateTime < result->Time ? *b : *a;
    result->State = state.State;
    result->StateTime = state.StateTime;
    return result;
}

}  // namespace Vornhelm::Tarnwick::Player::Movement
