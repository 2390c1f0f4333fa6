#pragma once

namespace Vornhelm::Tarnwick::Player::Animation {

/// A component of a player that goes on from what his animator has done. BodyAnimationController tells it.
/// What is not overridden does nothing.
class AnimatorPassListener {
  public:
    virtual ~AnimatorPassListener() = default;
    /// Late in each frame, while he is seen: the animator has written its pose, which may be bent now.
    virtual void OnAnimatorLateFrame() {}
    /// The animator's states are those of this frame: after OnAnimatorLateFrame for the own player, after
    /// each snapshot for others, also while they are out of sight: their weapons are heard.
    virtual void OnAnimatorStateApplied() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
