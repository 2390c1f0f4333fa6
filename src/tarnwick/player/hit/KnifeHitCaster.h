#pragma once

#include <optional>

#include "engine/drawing/Camera.h"
#include "tarnwick/player/hit/DamageModel.h"
#include "tarnwick/weapons/KnifeParameters.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Finds whom a stroke hits, and where: around the middle of the screen of whoever strikes.
class KnifeHitCaster {
  public:
    struct Found {
        Ref<PlayerHitController> victim;
        HitMessage hit;
    };
    static std::optional<Found> Cast(const Camera& camera, const Inventory::KnifeParameters& parameters,
                                     const DamageModel& model);

    /// The places at which a victim's body is looked for, from the middle outward.
    static std::vector<Vector2> BuildPattern(const Inventory::KnifeHitParameters& parameters);
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
