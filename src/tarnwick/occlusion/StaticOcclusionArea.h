#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/occlusion/StaticOcclusionBoxes.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

class StaticOcclusionPortal;

class StaticOcclusionAreaBox : public StaticOcclusionBox {
    REFLECTED(StaticOcclusionAreaBox, StaticOcclusionBox)
};

/// A room of the level, and everything in the level that is visible from inside.
class StaticOcclusionArea : public Component {
    REFLECTED(StaticOcclusionArea, Component)

  public:
    /// Called by StaticOcclusionCamera, after all portals are initialised.
    void Initialize();

    std::optional<size_t> FindBox(const Vector3& point) const { return _boxes.Find(point); }
    bool IsInBox(const Vector3& point, size_t index) const { return _boxes.IsInBox(point, index); }

    const std::vector<Ref<MeshRenderer>>& MeshRenderers() const { return _meshRenderers; }
    /// The portals that lead into this area.
    const std::vector<Ref<StaticOcclusionPortal>>& Portals() const { return _portals; }

  private:
    std::vector<Ref<MeshRenderer>> _meshRenderers;  // if empty: all on this object and below it
    StaticOcclusionBoxes<StaticOcclusionAreaBox> _boxes;
    std::vector<Ref<StaticOcclusionPortal>> _portals;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
