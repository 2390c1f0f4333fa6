#pragma once

namespace Vornhelm::Tarnwick::Player::Animation {

/// Implemented by a player's components that build on what the animator has done. Called by
/// BodyAnimationController. The default implementations do nothing.
class AnimatorPassListener {
  public:
    virtual ~AnimatorPassListener() = default;
    /// Called late in each frame while the player is visible. The animator has written its pose, which can
    /// now be bent.
    virtual void OnAnimatorLateFrame() {}
    /// Called in each frame, once the animator's states are those of this frame. Includes players who are out
    /// of sight, because their weapons can be heard.
    virtual void OnAnimatorStateApplied() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
