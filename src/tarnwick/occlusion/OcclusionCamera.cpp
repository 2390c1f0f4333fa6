#include "tarnwick/occlusion/OcclusionCamera.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/occlusion/OcclusionControl.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

FIELDS(OcclusionCamera)

void OcclusionCamera::WhenCreated() {
    OcclusionControl::Instance()->SetCamera(ComponentExtensions::GetRequiredComponent<Camera>(GetObject()));
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
