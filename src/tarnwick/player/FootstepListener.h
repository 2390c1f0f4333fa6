#pragma once

namespace Vornhelm::Tarnwick::Player {

/// A component of a player that hears when one of his feet touches the ground. ArmsAnimationController tells
/// it, for all players.
class FootstepListener {
  public:
    virtual ~FootstepListener() = default;
    virtual void OnFootstepA() = 0;  // one foot
    virtual void OnFootstepB() = 0;  // the other
};

}  // namespace Vornhelm::Tarnwick::Player
