#include "tarnwick/controls/hud/CollimatorSightViewParams.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(CollimatorSightViewParams, _backgroundFadeInCurve, _backgroundFadeOutCurve, _sightPointFadeInCurve,
       _backgroundAlpha)

}  // namespace Vornhelm::Tarnwick::Controls
