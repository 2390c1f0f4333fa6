#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Asset.h"
#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player {

/// How hits push dead players' bodies: assets/Player/RagdollParameters.
class RagdollParameters : public Asset {
    REFLECTED(RagdollParameters, Asset)

  public:
    /// A bone that is pushed along with the one that was hit.
    struct BoneAffect {
        RECORD(BoneAffect)
        BipedMap::Bone bone{};
        float weight = 0;
    };
    /// The impulse is divided in proportion to the weights.
    struct BoneAffectGroup {
        RECORD(BoneAffectGroup)
        BipedMap::Bone bone{};  // the one that was hit
        float weight = 0;       // its own
        std::vector<BoneAffect> affects;
    };

    /// A bone without a group takes the whole impulse.
    std::vector<BoneAffectGroup> boneAffectGroup;
    /// The share of the player's velocity that the body keeps, by the angle between the movement and the
    /// shot: 0 in the same direction, 1 in the opposite one.
    Curve inertialVelocityDistribution;
};

}  // namespace Vornhelm::Tarnwick::Player
