#pragma once

#include <optional>

#include "engine/drawing/Camera.h"
#include "tarnwick/player/hit/DamageModel.h"
#include "tarnwick/weapons/KnifeParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Finds the player and the bone that a stroke hits, near the middle of the attacker's screen.
class KnifeHitCaster {
  public:
    struct VictimHit {
        Ref<PlayerHitController> victim;
        HitMessage hit;
    };
    static std::optional<VictimHit> Cast(const Camera& camera, const Inventory::KnifeParameters& parameters,
                                         const DamageModel& model);

    /// Returns the points at which a victim's body is tested, from the middle outward.
    static std::vector<Vector2> BuildPattern(const Inventory::KnifeHitParameters& parameters);
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
