#pragma once

namespace Vornhelm::Tarnwick::Player {

/// Implemented by a player's components that need to know when a foot touches the ground. Called by
/// ArmsAnimationController, for all players.
class FootstepListener {
  public:
    virtual ~FootstepListener() = default;
    virtual void OnFootstepA() = 0;  // one foot
    virtual void OnFootstepB() = 0;  // the other
};

}  // namespace Vornhelm::Tarnwick::Player
