#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/occlusion/StaticOcclusionBoxes.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

class StaticOcclusionArea;

class StaticOcclusionPortalBox : public StaticOcclusionBox {
    REFLECTED(StaticOcclusionPortalBox, StaticOcclusionBox)
};

/// A door or window between areas. What belongs to it is visible from inside it.
class StaticOcclusionPortal : public Component {
    REFLECTED(StaticOcclusionPortal, Component)

  public:
    /// Called by StaticOcclusionCamera.
    void Initialize();

    std::optional<size_t> FindBox(const Vector3& point) const { return _boxes.Find(point); }
    bool IsInBox(const Vector3& point, size_t index) const { return _boxes.IsInBox(point, index); }

    const std::vector<Ref<StaticOcclusionArea>>& Areas() const { return _areas; }
    const std::vector<Ref<MeshRenderer>>& MeshRenderers() const { return _meshRenderers; }

  private:
    std::vector<Ref<StaticOcclusionArea>> _areas;
    std::vector<Ref<MeshRenderer>> _meshRenderers;
    StaticOcclusionBoxes<StaticOcclusionPortalBox> _boxes;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
