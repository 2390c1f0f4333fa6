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
    /// The weights say how the impulse is shared out.
    struct BoneAffectGroup {
        RECORD(BoneAffectGroup)
        BipedMap::Bone bone{};  // that was hit
        float weight = 0;       // its own
        std::vector<BoneAffect> affects;
    };

    /// A bone without a group takes the whole impulse.
    std::vector<BoneAffectGroup> boneAffectGroup;
    /// The share of his speed that the body keeps, by the angle between his way and the shot: 0 with it, 1
    /// against it.
    Curve inertialVelocityDistribution;
};

}  // namespace Vornhelm::Tarnwick::Player
