#pragma once

namespace Vornhelm::Tarnwick::Player::Aim {

/// Implemented by a player's components that follow the bones posed by the aim: the arms, and the weapon in
/// them. Called by AimController late in each frame that updates the aim of a visible player. The default
/// implementations do nothing.
class AimPoseListener {
  public:
    virtual ~AimPoseListener() = default;
    /// Called in third person when the character's spine has its final pose. The head turns afterwards.
    virtual void OnAimUpdated() {}
    /// Called in first person when the arms' spine has been turned to where the eyes look.
    virtual void OnAimApplied() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
