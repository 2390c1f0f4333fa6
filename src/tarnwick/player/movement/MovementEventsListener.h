#pragma once

namespace Vornhelm::Tarnwick::Player::Movement {

/// Implemented by a player's components that need to know how the player moves. Called by MovementController:
/// for the local player as it happens, for others when their snapshots are played. The default
/// implementations do nothing.
///
/// While another player crouches, OnCrouched is called in every frame.
class MovementEventsListener {
  public:
    virtual ~MovementEventsListener() = default;
    /// Called once for each object: from now on, MovementController can be queried.
    virtual void OnMovementReady() {}
    virtual void OnJumped() {}
    /// `fallTime` is the time since the fall began, in seconds.
    virtual void OnLanded(float fallTime) {}
    virtual void OnCrouched() {}
    virtual void OnStoodUp() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Movement
