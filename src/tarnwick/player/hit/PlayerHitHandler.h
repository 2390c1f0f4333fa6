#pragma once

namespace Vornhelm::Tarnwick::Player::Hit {

struct HitRecord;

/// Implemented by a player's components that react when the player is hit or hits somebody. Called by
/// PlayerHitController. The default implementations do nothing.
class PlayerHitHandler {
  public:
    virtual ~PlayerHitHandler() = default;
    /// Called when this player was hit, before PlayerHitController::HitReceived is raised.
    virtual void OnPlayerHit(const HitRecord& record) {}
    /// Called when the local player has hit somebody whom they can hurt: at once, before the hit has counted.
    virtual void OnHitGiven() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
