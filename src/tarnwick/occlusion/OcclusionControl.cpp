#include "tarnwick/occlusion/OcclusionControl.h"

#include <cmath>

#include "engine/physics/Physics.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/occlusion/IOcclusionListener.h"
#include "tarnwick/occlusion/ObjectOccludee.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

FIELDS(OcclusionControl)

void OcclusionControl::EachFrame() {
    if (!_camera) return;
    const bool reportsDistances = Clock::Time() >= _nextDistances;
    if (reportsDistances) _nextDistances = Clock::Time() + 0.5f;
    for (const auto& occludee : _occludees) {
        if (!occludee || !occludee->IsTested() || !occludee->GetObject()->IsActive()) continue;
        Test(occludee);
        if (reportsDistances && occludee->IsVisible()) ReportDistance(*occludee);
    }
}

void OcclusionControl::ReportDistance(ObjectOccludee& occludee) const {
    if (!_camera) return;
    constexpr float usualSlope = 0.577f;  // for a field of view of 60 degrees
    const float slope = std::tan(_camera->FieldOfView() / 2 * DegreesToRadians);
    const float distance =
        Vector3::Distance(_camera->GetTransform()->Position(), occludee.GetBounds().center);
    occludee.OnSeenFrom(distance * slope / usualSlope);
}

void OcclusionControl::Test(const Ref<ObjectOccludee>& occludee) {
    const bool isSeen = IsSeen(*occludee);
    const OcclusionState before = occludee->State();
    occludee->SetVisible(isSeen);
    if (occludee->State() == before) return;
    if (isSeen) ReportDistance(*occludee);
    for (const auto& listener : _listeners) {
        if (isSeen) {
            listener->OnOcclusionBecameVisible(occludee);
        } else {
            listener->OnOcclusionBecameInvisible(occludee);
        }
    }
}

bool OcclusionControl::IsSeen(const ObjectOccludee& occludee) const {
    return !_camera || (occludee.GetBounds().IsInView(_camera->GetViewPlanes()) &&
                        IsAnyPointInLineOfSight(occludee.GetTestPoints(_camera->GetTransform()->Position())));
}

bool OcclusionControl::IsInViewport(const Vector3& point) const {
    if (!_camera) return true;
    const Vector3 place = _camera->WorldToViewport(point);
    return place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1 && place.z > 0;
}

bool OcclusionControl::IsInLineOfSight(const Vector3& point) const {
    return !_camera ||
           !Physics::Linecast(_camera->GetTransform()->Position(), point, Layers::Of(GameLayers::Occluder));
}

bool OcclusionControl::IsAnyPointInLineOfSight(const std::vector<Vector3>& points) const {
    return std::ranges::any_of(points, [this](const Vector3& point) { return IsInLineOfSight(point); });
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
