#pragma once

#include "tarnwick/occlusion/ObjectOccludee.h"
#include "tarnwick/player/sync/PlayerSnapshot.h"

namespace Vornhelm::Tarnwick::Player {

/// Interpolates everything in a player's snapshots. While the player is hidden, the aim stays as it was last
/// seen.
class PlayerInterpolator : public SnapshotInterpolator<PlayerSnapshot> {
  public:
    using OcclusionState = Tarnwick::Occlusion::Dynamic::OcclusionState;

    /// Returns the same record each time.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

    OcclusionState Visibility() const { return _visibility; }
    void SetVisibility(OcclusionState visibility) { _visibility = visibility; }

  private:
    Animation::BodyAnimationInterpolator _animation;
    Aim::AimInterpolator _aim;
    Movement::MovementInterpolator _movement;
    WeaponryInterpolator _weaponry;
    const SnapshotRef _result = std::make_shared<PlayerSnapshot>();
    OcclusionState _visibility = OcclusionState::None;
};

}  // namespace Vornhelm::Tarnwick::Player
