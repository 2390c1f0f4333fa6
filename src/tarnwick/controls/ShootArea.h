#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// An invisible area that fires while it is touched.
class ShootArea : public InteractableZone {
    REFLECTED(ShootArea, InteractableZone)

  public:
    bool IsPressed() const { return CapturedTouch().has_value(); }
};

}  // namespace Vornhelm::Tarnwick::Controls
