#include "tarnwick/effects/camera/HighlightEffect.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(HighlightEffect)

}  // namespace Vornhelm::Tarnwick::Effects
