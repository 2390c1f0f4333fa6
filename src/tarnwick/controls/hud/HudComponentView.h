#pragma once

#include "tarnwick/controls/hud/IHudComponent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Controls {

/// Base of the pieces of the head-up display that are views.
class HudComponentView : public View, public IHudComponent {
    REFLECTED(HudComponentView, View)
};

}  // namespace Vornhelm::Tarnwick::Controls
