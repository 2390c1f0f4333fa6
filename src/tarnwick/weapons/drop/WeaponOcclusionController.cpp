#include "tarnwick/weapons/drop/WeaponOcclusionController.h"

#include "engine/physics/Collider.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/occlusion/OcclusionControl.h"
#include "tarnwick/weapons/drop/WeaponDropController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponOcclusionController)

void WeaponOcclusionController::ResetState() {
    ObjectOccludee::ResetState();
    _collider = ComponentExtensions::GetRequiredComponent<Collider>(GetObject());
    _dropController = ComponentExtensions::GetRequiredComponent<WeaponDropController>(GetObject());
    Occlusion::Dynamic::OcclusionControl::Instance()->Register(this);
}

Bounds WeaponOcclusionController::GetBounds() const {
    return _collider->WorldBounds();
}
std::vector<Vector3> WeaponOcclusionController::GetTestPoints(const Vector3&) const {
    const Bounds bounds = GetBounds();
    return {bounds.center, bounds.Max(), bounds.Min()};
}

}  // namespace Vornhelm::Tarnwick::Inventory
