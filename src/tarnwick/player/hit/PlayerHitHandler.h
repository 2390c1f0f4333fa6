#pragma once

namespace Vornhelm::Tarnwick::Player::Hit {

struct HitRecord;

/// A component of a player that hears of his own hits. PlayerHitController tells it. What is not
/// overridden does nothing.
class PlayerHitHandler {
  public:
    virtual ~PlayerHitHandler() = default;
    /// This player was hit; on all clients, before anybody else hears of it.
    virtual void OnPlayerHit(const HitRecord& record) {}
    /// The own player has hit somebody whom he can hurt. It comes at once, before the hit has counted.
    virtual void OnHitGiven() {}
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
