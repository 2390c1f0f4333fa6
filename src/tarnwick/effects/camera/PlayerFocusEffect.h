#pragma once

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/Image.h"
#include "engine/drawing/Camera.h"
#include "engine/math/Curve.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// assets/Settings/PlayerFocusEffectParameters.yaml
class PlayerFocusEffectParameters : public Asset {
    REFLECTED(PlayerFocusEffectParameters, Asset)

  private:
    friend class PlayerFocusEffect;

    float _characterForwardOffset = 0;        // metres from the character at which the flight ends
    float _characterHeightOffset = 0;         // metres above the character's feet to look at
    Curve _distancingCurve;                   // share of the way, by time from 0 to 1
    Curve _durationCurve;                     // seconds, by the distance in metres
    Curve _cameraLocalAnglesCorrectingCurve;  // corrected share of the camera's tilt, by time from 0 to 1
    AssetRef<AudioClip> _audioClip;
    std::string _soundEvent;
};

/// Makes the camera fly to a character, and shows a still of them at the end.
class PlayerFocusEffect : public Component {
    REFLECTED(PlayerFocusEffect, Component)

  public:
    /// The routine ends when the still is shown. The camera then stays where it is.
    Routine Play(Ref<Transform> character, Ref<RawImage> screenshotBackground);

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    Routine FlightRoutine(Ref<Transform> character);
    /// Returns where the flight ends: on the side of the character from which the camera comes or, if a wall
    /// is in the way there, on the nearest side that is free.
    Vector3 ChooseViewpoint(const Vector3& target) const;
    Routine TakeScreenshot();
    void ShowStill(const AssetRef<Texture>& still);

    AssetRef<PlayerFocusEffectParameters> _parameters;
    Ref<Transform> _pivot;  // the camera's parent during the effect
    Ref<RawImage> _screenshotImage;
    double _startTime = 0;
    float _duration = 0;
    Vector3 _startLocalAngles, _startPosition;
    Ref<Camera> _camera;
    SoundInstanceRef _sound;
};

}  // namespace Vornhelm::Tarnwick::Effects
