#pragma once

#include "tarnwick/core/Messages.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/aim/AimPoseListener.h"
#include "tarnwick/player/movement/MovementEventsListener.h"

namespace Vornhelm::Tarnwick::Player {
class FootstepListener;
}
namespace Vornhelm::Tarnwick::Player::Animation {
class BodyAnimationController;
}
namespace Vornhelm::Tarnwick::Player::Movement {
class MovementController;
}
namespace Vornhelm::Tarnwick::Player::Occlusion {
class PlayerOcclusionController;
}

namespace Vornhelm::Tarnwick::Player::Arms {

/// The six markers between which the first-person camera moves, so that the arms seem to sway: 0 at rest, 1
/// and 3 while turning up and down, 2 and 4 while turning right and left, 5 at full speed.
struct ArmsBoneSet {
    RECORD(ArmsBoneSet)
    std::vector<Ref<Transform>> bones;
};
struct ArmsSwayState {
    RECORD(ArmsSwayState)
    Curve responseCurve;   // how far the arms sway, 0 to 1, by turning speed / normalizer
    float normalizer = 0;  // degrees per second; above 0
    Curve jumpCurve;
    float jumpDuration = 0;  // seconds
    Curve landingCurve;
    float landingDuration = 0;
    Curve landingStrengthCurve;  // by the duration of the fall in seconds
};

/// Determines when feet touch the ground. A cycle is two steps; speeds are in metres per second.
struct FootstepTraceParameters {
    RECORD(FootstepTraceParameters)
    float deadZoneTime = 0;         // seconds after a cycle during which no other can end
    float minimumSpeed = 0;         // below it there are no footsteps
    Curve catchUpCadenceCurve;      // cycles per second by speed, while the legs are visible
    float maximumCatchUpRate = 0;   // cycles per second by which the steps may catch up with the legs
    Curve firstPersonCadenceCurve;  // without legs to follow
    Curve thirdPersonCadenceCurve;  // out of the camera's sight
};
/// How the arms bob with the steps, in centimetres over one cycle.
struct ArmsAnimationParameters {
    RECORD(ArmsAnimationParameters)
    Curve bobXCurve, bobYCurve, bobZCurve;
    Curve bobFadeInCurve;  // 0 to 1, by seconds of walking
};

/// Makes the arms sway and bob in first person. In any view, notifies the player's FootstepListeners when a
/// foot touches the ground.
class ArmsAnimationController : public Controller,
                                public WeaponChangeListener,
                                public Movement::MovementEventsListener,
                                public Aim::AimPoseListener {
    REFLECTED(ArmsAnimationController, Controller)

  public:
    // --- Set-up ---

    void OnReset() override;
    void OnBipedMapChanged(const Ref<Player::BipedMap>& map) override;
    void SetTeam(Game::Team team) override;

    // --- Events ---

    void OnLateFrame() override;
    void OnAimApplied() override;
    void OnJumped() override;
    void OnLanded(float fallTime) override;
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;

    // --- For other components ---

    /// Returns the sway and bob: the pose of the first-person camera relative to its holder.
    const Vector3PairMessage& GetArmsOffset() const { return _armsOffset; }
    /// Sets where the first-person camera is attached to the bone Spine2: weapons are held at different
    /// distances from the eye.
    void SetHolderPose(const Vector3PairMessage& pose);
    /// The progress of each foot in its cycle, 0 to 1, for the developers' panel.
    float PhaseA() const { return _phaseA; }
    float PhaseB() const { return _phaseB; }

  private:
    enum class ArmsJumpPhase { Jumped = 0, Landed = 1, NotStated = 2 };
    enum class FootstepTraceState { InProgress = 0, InDeadzone = 1, NotStated = 2, Starting = 3 };

    void PlaceArms();

    // --- Sway and bob, in first person ---

    void Bob();
    void Sway();
    void FollowTurns(float deltaTime);
    /// Returns how far a jump or a landing currently pushes the arms down.
    float JumpKick();
    Vector3PairMessage SwayPose() const;

    // --- Steps ---

    /// Follows the visible legs.
    void TraceFootsteps();
    void TrackCycle(float cycle, float speed);
    void StartTrace(float cycle);
    /// Counts steps by speed alone.
    void CountFootsteps(const Curve& cadence);
    void NotifyFootsteps();

    ArmsBoneSet _boneSet;
    ArmsSwayState _swayState;
    Ref<Transform> _aimReference;
    Ref<Transform> _armsRoot;
    FootstepTraceParameters _footstepTraceParameters;
    ArmsAnimationParameters _armsAnimationParametres;

    Ref<Animation::BodyAnimationController> _bodyAnimation;
    Ref<Movement::MovementController> _movement;
    Ref<Occlusion::PlayerOcclusionController> _occludee;
    std::vector<Ref<FootstepListener>> _footstepListeners;
    Ref<Transform> _holder;  // on Spine2: where the camera would be without any sway
    std::vector<Vector3PairMessage> _markerPoses;

    Vector3PairMessage _armsOffset;
    Vector3 _lastAimAngles, _angularVelocity;
    float _yawSway = 0, _pitchSway = 0, _speedBlend = 0;
    ArmsJumpPhase _jumpPhase = ArmsJumpPhase::NotStated;
    double _jumpTime = 0, _landingTime = 0;
    float _landingStrength = 0;
    Vector3 _bobOffset;
    float _shakeMultiplier = 0, _bobFade = 0;

    FootstepTraceState _traceState = FootstepTraceState::NotStated;
    float _traceStart = 0;
    double _deadZoneStart = 0;
    float _lastCycle = 0, _previousCycle = 0;
    bool _isCounting = false;
    double _walkStart = 0;
    float _phaseA = 0, _phaseB = 0;
};

}  // namespace Vornhelm::Tarnwick::Player::Arms
