#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Fires while a finger lies on it. Nothing of it is seen.
class ShootArea : public InteractableZone {
    REFLECTED(ShootArea, InteractableZone)

  public:
    bool IsPressed() const { return CapturedTouch().has_value(); }
};

}  // namespace Vornhelm::Tarnwick::Controls
