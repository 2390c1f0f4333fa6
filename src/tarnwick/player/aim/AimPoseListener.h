#pragma once

namespace Vornhelm::Tarnwick::Player::Aim {

/// A component of a player that puts something where his aim has just put his bones: the arms, the
/// weapon in them. AimController tells it late in each frame in which the player is seen. What is not
/// overridden does nothing.
class AimPoseListener {
  public:
    virtual ~AimPoseListener() = default;
    /// Third person: the character's spine is bent; the head turns afterwards.
    virtual void OnAimUpdated() {}
    /// First person: the arms' spine stands where the eyes look.
    virtual void OnAimApplied() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
