#pragma once

#include "engine/math/Curve.h"
#include "engine/scene/Type.h"

namespace Vornhelm::Tarnwick::Controls {

/// How the red dot and the tint around it fade in and out. The curves' x axis is the position of the sight: 0
/// at the hip, 1 at the eye.
struct CollimatorSightViewParams {
    RECORD(CollimatorSightViewParams)

    const Engine::Curve& BackgroundFadeInCurve() const { return _backgroundFadeInCurve; }
    const Engine::Curve& BackgroundFadeOutCurve() const { return _backgroundFadeOutCurve; }
    /// Used to fade in and out.
    const Engine::Curve& SightPointFadeInCurve() const { return _sightPointFadeInCurve; }
    /// The tint's opacity where its curve is 1: 0 makes it invisible, 255 hides the game around the dot.
    float BackgroundAlpha() const { return _backgroundAlpha; }

    Engine::Curve _backgroundFadeInCurve, _backgroundFadeOutCurve, _sightPointFadeInCurve;
    float _backgroundAlpha = 0;
};

}  // namespace Vornhelm::Tarnwick::Controls
