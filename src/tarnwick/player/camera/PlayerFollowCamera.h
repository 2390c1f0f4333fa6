#pragma once

#include "engine/runtime/Enum.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// A developers' camera that follows something at a distance. No match uses it: place it in a scene and set
/// its target there.
class PlayerFollowCamera : public Component {
    REFLECTED(PlayerFollowCamera, Component)

  public:
    enum class RotationMode : int32_t {
        FixedRotation = 1,
        FreeRotation = 2,  // the mouse turns it
        ThirdPersonControl = 3,
    };
    enum class FollowMode : int32_t {
        Fixed = 0,  // it stays where it is
        Lerped = 1,
    };

    void SetTarget(const Ref<Transform>& target);
    /// Sets the object to move; by default, the component's own.
    void SetCameraObject(const Ref<SceneObject>& camera) { _camera = camera->GetTransform(); }

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    void Rotate();
    void Follow();

    RotationMode _rotationMode = RotationMode::FixedRotation;
    FollowMode _followMode = FollowMode::Lerped;
    float _followSpeed = 0;                // share of the lag made up per second
    float _distance = 0;                   // metres behind the point that it follows
    float _maximumDistance = 0;            // metres by which that point may lag behind the target
    float _pitchSpeed = 1, _yawSpeed = 1;  // degrees per unit of the mouse's axes
    Ref<Transform> _target;

    Ref<Transform> _camera;
    Vector3 _followPoint;
};
ENUM_NAMES(PlayerFollowCamera::RotationMode, FixedRotation, FreeRotation, ThirdPersonControl)
ENUM_NAMES(PlayerFollowCamera::FollowMode, Fixed, Lerped)

}  // namespace Vornhelm::Tarnwick::Player
