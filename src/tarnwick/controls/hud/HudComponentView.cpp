#include "tarnwick/controls/hud/HudComponentView.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(HudComponentView)

}  // namespace Vornhelm::Tarnwick::Controls
