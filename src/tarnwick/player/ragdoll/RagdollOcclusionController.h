#pragma once

#include "tarnwick/occlusion/ObjectOccludee.h"

namespace Vornhelm::Tarnwick {
class SkinnedMeshLodGroup;
}

namespace Vornhelm::Tarnwick::Player {

class BipedMap;

/// Provides the bounds and the points of a dead player's body that are tested for visibility.
class RagdollOcclusionController : public Tarnwick::Occlusion::Dynamic::ObjectOccludee {
    REFLECTED(RagdollOcclusionController, ObjectOccludee)

  public:
    void ResetState() override;
    Engine::Bounds GetBounds() const override;
    std::vector<Vector3> GetTestPoints(const Vector3& cameraPosition) const override;
    void OnSeenFrom(float distance) override;

  private:
    Ref<BipedMap> _bipedMap;
    Ref<SkinnedMeshLodGroup> _lods;
};

}  // namespace Vornhelm::Tarnwick::Player
