#include "tarnwick/occlusion/StaticOcclusionArea.h"

#include "tarnwick/occlusion/StaticOcclusionPortal.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

FIELDS(StaticOcclusionBox)
FIELDS(StaticOcclusionAreaBox)
FIELDS(StaticOcclusionArea, _meshRenderers)

void StaticOcclusionArea::Initialize() {
    _boxes.Collect(GetObject());
    if (_meshRenderers.empty()) _meshRenderers = GetObject()->FindAllInDescendants<MeshRenderer>();
    std::erase_if(_meshRenderers, [](const auto& renderer) { return renderer.IsEmpty(); });
    for (const Ref<MeshRenderer>& renderer : _meshRenderers) renderer->SetEnabled(true);
    _portals.clear();
    for (const auto& portal : SceneObject::FindAllAnywhere<StaticOcclusionPortal>()) {
        if (std::ranges::count(portal->Areas(), Ref<StaticOcclusionArea>(this)) > 0)
            _portals.push_back(portal);
    }
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
