#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

/// Makes the camera on its object the one whose view determines which moving objects are drawn.
class OcclusionCamera : public Component {
    REFLECTED(OcclusionCamera, Component)

  protected:
    void WhenCreated() override;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
