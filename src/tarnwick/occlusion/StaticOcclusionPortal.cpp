#include "tarnwick/occlusion/StaticOcclusionPortal.h"

#include "tarnwick/occlusion/StaticOcclusionArea.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

FIELDS(StaticOcclusionPortalBox)
FIELDS(StaticOcclusionPortal, _areas, _meshRenderers)

void StaticOcclusionPortal::Initialize() {
    _boxes.Collect(GetObject());
    std::erase_if(_meshRenderers, [](const auto& renderer) { return renderer.IsEmpty(); });
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
