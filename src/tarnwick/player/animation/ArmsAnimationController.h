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

/// How the arms in front of a player's eyes follow him: a little late in turns, up and down with each step,
/// down after jumps. The markers are six objects that stand where the arms may go: 0 at rest, 1 and 3 looking
/// up and down, 2 and 4 turning right and left, 5 at full speed.
struct ArmsBoneSet {
    RECORD(ArmsBoneSet)
    std::vector<Ref<Transform>> bones;
};
struct ArmsSwayState {
    RECORD(ArmsSwayState)
    Curve responseCurve;   // by the speed of turning over normalizer: how far they go, 0 to 1
    float normalizer = 0;  // degrees per second; above 0
    Curve jumpCurve;
    float jumpDuration = 0;  // seconds
    Curve landingCurve;
    float landingDuration = 0;
    Curve landingStrengthCurve;  // by the seconds of the fall
};

/// When feet touch the ground. A cycle is two steps; speeds in metres per second.
struct FootstepTraceParameters {
    RECORD(FootstepTraceParameters)
    float deadZoneTime = 0;         // seconds after a cycle in which no other can end
    float minimumSpeed = 0;         // below it no foot is heard
    Curve catchUpCadenceCurve;      // cycles per second by speed, where the legs are seen
    float maximumCatchUpRate = 0;   // cycles per second that it may run after the legs
    Curve firstPersonCadenceCurve;  // without legs to follow
    Curve thirdPersonCadenceCurve;  // behind a wall
};
/// How the arms go up and down with the steps, in centimetres over one cycle.
struct ArmsAnimationParameters {
    RECORD(ArmsAnimationParameters)
    Curve bobXCurve, bobYCurve, bobZCurve;
    Curve bobFadeInCurve;  // 0 to 1, by the seconds since he walks
};

/// Moves the arms in first person, and tells the FootstepListeners of all players when a foot
/// touches the ground.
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

    // --- What it hears ---

    void OnLateFrame() override;
    void OnAimApplied() override;
    void OnJumped() override;
    void OnLanded(float fallTime) override;
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;

    // --- What others ask ---

    /// How far the arms are from where they rest; the first-person camera goes along.
    const Vector3PairMessage& GetArmsOffset() const { return _armsOffset; }
    /// Where the arms hang on the bone Spine2; weapons are held at different distances from the eye.
    void SetHolderPose(const Vector3PairMessage& pose);
    /// How far each foot is in its cycle, 0 to 1; for the developers' panel.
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
    /// How far a jump or a landing throws the arms down now.
    float JumpKick();
    Vector3PairMessage SwayPose() const;

    // --- Steps ---

    /// By the legs that are seen.
    void TraceFootsteps();
    void TrackCycle(float cycle, float speed);
    void StartTrace(float cycle);
    /// By the speed alone.
    void CountFootsteps(const Curve& cadence);
    void TellSteps();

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
    Ref<Transform> _holder;                   // on Spine2: where the arms would hang without any sway
    std::vector<Vector3PairMessage> _places;  // of the markers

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
