#pragma once

#include "engine/drawing/SceneView.h"
#include "engine/scene/Component.h"

namespace Engine {

/// A scene's sun, ambient light, shadows, sky and fog. Each level contains one; without any, a clear day is
/// drawn.
class Surroundings : public Component {
    REFLECTED(Surroundings, Component)

  public:
    Lighting ToLighting() const;

    void SetHorizon(const Color& color) { _horizon = color; }

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    Vector3 _sunAngles{50, 40, 0};  // the direction of its light in degrees; x = 90: from straight above
    Color _sunColor = Lighting().sunColor;
    float _sunStrength = Lighting().sunStrength;
    float _shadowStrength = Lighting().shadowStrength;  // 0 to 1
    Color _skyLight = Lighting().skyLight;              // ambient light on surfaces that face up
    Color _groundLight = Lighting().groundLight;        // ambient light on surfaces that face down

    Color _zenith = Lighting().zenith;
    Color _horizon = Lighting().horizon;
    Color _ground = Lighting().ground;

    Color _fogColor = Lighting().fogColor;
    float _fogDistance = Lighting().fogDistance;  // where fog hides about two thirds, in metres; 0: none
};

}  // namespace Engine
