#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Type.h"

namespace Vornhelm::Tarnwick::Controls {

/// How the red dot and the tint around it come and go. Curves run over how far the eye is at the sight, from
/// 0 to 1.
struct CollimatorSightViewParams {
    RECORD(CollimatorSightViewParams)

    const Engine::Curve& BackgroundFadeInCurve() const { return _backgroundFadeInCurve; }
    const Engine::Curve& BackgroundFadeOutCurve() const { return _backgroundFadeOutCurve; }
    /// Holds for both ways.
    const Engine::Curve& SightPointFadeInCurve() const { return _sightPointFadeInCurve; }
    /// Of the tint where its curve is 1: 0 leaves it out, 255 hides the game around the dot.
    float BackgroundAlpha() const { return _backgroundAlpha; }

    Engine::Curve _backgroundFadeInCurve, _backgroundFadeOutCurve, _sightPointFadeInCurve;
    float _backgroundAlpha = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls
