#pragma once

#include "tarnwick/game/Team.h"
#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Player {

/// A dead player's body, which falls as physics wills.
class RagdollController : public Component {
    REFLECTED(RagdollController, Component)

  public:
    /// Takes a pose and falls from it, with that speed and pushed by the hit.
    void Simulate(const Ref<Player::BipedMap>& pose, const Vector3& characterVelocity,
                  const Hit::HitData& hitData);
    /// Pushes one bone.
    void Hit(const Vector3& impulse, BipedMap::Bone bone);

    Ref<Player::BipedMap> BipedMap() const { return GetComponent<Player::BipedMap>(); }
    /// Whose body it is; None and 0 in the pool.
    Game::Team Team() const { return _team; }
    int32_t PlayerId() const { return _playerId; }

  private:
    Game::Team _team = Game::Team::None;
    int32_t _playerId = 0;
};

}  // namespace Vornhelm::Tarnwick::Player
