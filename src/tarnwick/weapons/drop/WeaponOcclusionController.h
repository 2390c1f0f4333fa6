#pragma once

#include "tarnwick/occlusion/ObjectOccludee.h"

namespace Engine {
class Collider;
}

namespace Vornhelm::Tarnwick::Inventory {

class WeaponDropController;

/// The bounds and test points from which the occlusion system decides whether a weapon on the ground is
/// visible.
class WeaponOcclusionController : public Occlusion::Dynamic::ObjectOccludee {
    REFLECTED(WeaponOcclusionController, ObjectOccludee)

  public:
    void ResetState() override;
    Engine::Bounds GetBounds() const override;
    std::vector<Vector3> GetTestPoints(const Vector3& cameraPosition) const override;

    const Ref<WeaponDropController>& DropController() const { return _dropController; }

  private:
    Ref<Collider> _collider;
    Ref<WeaponDropController> _dropController;
};

}  // namespace Vornhelm::Tarnwick::Inventory
