#include "tarnwick/player/ragdoll/RagdollOcclusionController.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/occlusion/OcclusionControl.h"
#include "tarnwick/player/BipedMap.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(RagdollOcclusionController)

void RagdollOcclusionController::ResetState() {
    ObjectOccludee::ResetState();
    _bipedMap = ComponentExtensions::GetRequiredComponent<BipedMap>(GetObject());
    _lods = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(GetObject());
    Tarnwick::Occlusion::Dynamic::OcclusionControl::Instance()->Register(this);
}

Engine::Bounds RagdollOcclusionController::GetBounds() const {
    return _lods->CurrentRenderer()->GetBounds();
}

std::vector<Vector3> RagdollOcclusionController::GetTestPoints(const Vector3&) const {
    using enum BipedMap::Bone;
    std::vector<Vector3> points;
    for (const auto bone : {Head, LeftHand, RightHand, LeftCalf, RightCalf, Spine1}) {
        points.push_back(_bipedMap->GetBone(bone)->Position());
    }
    return points;
}

void RagdollOcclusionController::OnSeenFrom(float distance) {
    _lods->SelectLevelForDistance(distance);
}

}  // namespace Vornhelm::Tarnwick::Player
