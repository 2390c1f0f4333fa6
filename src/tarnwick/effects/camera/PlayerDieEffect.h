#pragma once

#include "engine/math/Curve.h"
#include "tarnwick/effects/camera/ColorGradingSupportEffect.h"

namespace Vornhelm::Tarnwick::Player {
class BipedMap;
}

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/PlayerDieEffectParameters.yaml. The curves' time runs from 0 to 1.
class PlayerDieEffectParameters : public Asset {
    REFLECTED(PlayerDieEffectParameters, Asset)

  private:
    friend class PlayerDieEffect;

    Vector3 _initialOffset;       // from the hip; z points towards the killer
    Curve _yAxisProjectionCurve;  // metres above the hip
    Curve _distancingCurve;       // metres behind the body, as seen from the killer
    Curve _xAxisRotationCurve;    // degrees that the camera looks down
    float _effectDuration = 0;    // seconds
    AssetRef<Engine::AnimatorController> _animatorController;
    AssetRef<Texture> _effect;
};

/// Makes the camera look over the dead body towards whatever killed the player. The colours are faded at
/// first, and come back.
class PlayerDieEffect : public ColorGradingSupportEffect {
    REFLECTED(PlayerDieEffect, ColorGradingSupportEffect)

  public:
    /// The routine ends with the effect. Afterwards, the camera stays where it is until something else moves
    /// it. Only one effect may run at a time, because there is only one camera.
    Routine Play(Ref<Player::BipedMap> character, Ref<Transform> killer);
    /// Restores the picture's own colours. Call it after stopping the routine of Play.
    void Stop();
    void PlayCameraAnimation() override;
    AssetRef<Engine::AnimatorController> AnimatorController() const override;

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    Routine FollowRoutine();
    Routine FadeRoutine();
    /// Returns the wanted position, or one nearer to the body if a wall is in the way.
    Vector3 KeepOutOfWalls(const Vector3& wanted) const;

    RoutineHandle _fading;
    double _startTime = 0;
    Vector3 _direction;  // from the killer to the body, horizontal
    AssetRef<PlayerDieEffectParameters> _parameters;
    Ref<Transform> _pivot;  // the camera's parent during the effect
    Ref<Transform> _hip;
    Vector3 _smoothedHip;
};

}  // namespace Vornhelm::Tarnwick::Effects
