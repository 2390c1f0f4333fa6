#pragma once

#include "engine/drawing/SceneView.h"
#include "engine/scene/Component.h"

namespace Engine {

/// States a level's sun, ambient light, shadows, sky and fog. Each level scene holds one; without any, a
/// clear day is drawn.
class Surroundings : public Component {
    REFLECTED(Surroundings, Component)

  public:
    Lighting ToLighting() const;

    void SetHorizon(const Color& color) { _horizon = color; }

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    Vector3 _sunAngles{50, 40, 0};  // how its light falls, in degrees: 90 is from straight above
    Color _sunColor = Lighting().sunColor;
    float _sunStrength = Lighting().sunStrength;
    float _shadowStrength = Lighting().shadowStrength;  // 0 to 1
    Color _skyLight = Lighting().skyLight;              // on what faces up in the shadow
    Color _groundLight = Lighting().groundLight;        // on what faces down

    Color _zenith = Lighting().zenith;
    Color _horizon = Lighting().horizon;
    Color _ground = Lighting().ground;

    Color _fogColor = Lighting().fogColor;
    float _fogDistance =
        Lighting().fogDistance;  // metres at which about two thirds are lost in it; 0 is clear
};

}  // namespace Engine
