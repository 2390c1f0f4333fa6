#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/occlusion/StaticOcclusionArea.h"
#include "tarnwick/occlusion/StaticOcclusionPortal.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

/// Shows only what is visible from the area and the portal that the camera on its object is in. What belongs
/// to no area or portal is always shown. Does nothing in levels without areas.
class StaticOcclusionCamera : public Component {
    REFLECTED(StaticOcclusionCamera, Component)

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    /// An area or portal, and the one of its boxes that the camera was last in.
    template <class T>
    struct Place {
        Ref<T> owner;
        size_t box = 0;

        /// Returns whether the point is inside `candidate`, which then becomes this place.
        bool Enter(const Ref<T>& candidate, const Vector3& point);
        bool StillContains(const Vector3& point);
    };

    void UpdateArea(const Vector3& point);
    void UpdatePortal(const Vector3& point);
    void ApplyVisibility();

    std::vector<Ref<StaticOcclusionArea>> _areas;
    OrderedSet<Ref<MeshRenderer>> _visibleRenderers;
    Place<StaticOcclusionArea> _currentArea;
    Place<StaticOcclusionPortal> _currentPortal;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
