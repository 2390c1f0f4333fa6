#pragma once

#include "tarnwick/controls/hud/IHudComponent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Controls {

/// The base of HUD components that are views.
class HudComponentView : public View, public IHudComponent {
    REFLECTED(HudComponentView, View)
};

}  // namespace Vornhelm::Tarnwick::Controls
