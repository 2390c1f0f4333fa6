#pragma once

namespace Vornhelm::Tarnwick::Player::Movement {

/// A component of a player that hears how he moves. MovementController tells it: for the own player as it
/// happens, for others when their snapshots are played. What is not overridden does nothing.
///
/// While another player crouches, OnCrouched comes in every frame.
class MovementEventsListener {
  public:
    virtual ~MovementEventsListener() = default;
    /// Once for each object: MovementController can be asked from now on.
    virtual void OnMovementReady() {}
    virtual void OnJumped() {}
    /// Seconds since he began to fall.
    virtual void OnLanded(float fallTime) {}
    virtual void OnCrouched() {}
    virtual void OnStoodUp() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
