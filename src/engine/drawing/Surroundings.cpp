#include "engine/drawing/Surroundings.h"

#include "engine/drawing/DrawingSystem.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(Surroundings, _sunAngles, _sunColor, _sunStrength, _shadowStrength, _skyLight, _groundLight, _zenith,
       _horizon, _ground, _fogColor, _fogDistance)

Lighting Surroundings::ToLighting() const {
    return {.sunDirection = Quaternion::Euler(_sunAngles) * Vector3::Forward,
            .sunColor = _sunColor,
            .sunStrength = _sunStrength,
            .skyLight = _skyLight,
            .groundLight = _groundLight,
            .shadowStrength = _shadowStrength,
            .zenith = _zenith,
            .horizon = _horizon,
            .ground = _ground,
            .fogColor = _fogColor,
            .fogDistance = _fogDistance};
}

void Surroundings::WhenEnabled() {
    GetWorld().System<DrawingSystem>().Add(*this);
}
void Surroundings::WhenDisabled() {
    GetWorld().System<DrawingSystem>().Remove(*this);
}

}  // namespace Engine
