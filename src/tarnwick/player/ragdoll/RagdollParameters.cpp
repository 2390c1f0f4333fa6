#include "tarnwick/player/ragdoll/RagdollParameters.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(RagdollParameters::BoneAffect, bone, weight)
FIELDS(RagdollParameters::BoneAffectGroup, bone, weight, affects)
FIELDS(RagdollParameters, boneAffectGroup, inertialVelocityDistribution)

}  // namespace Vornhelm::Tarnwick::Player
