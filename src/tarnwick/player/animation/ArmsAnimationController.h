#pragma once

#include "tarnwick/core/Messages.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/aim/AimPoseListener.h"
#include "tarnwick/player/movement/MovementEventsListener.h"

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
    ArmsBoneSet _boneSet;
    ArmsSwayState _swayState;
    Ref<Transform> _aimReference;
    Ref<Transform> _armsRoot;
    FootstepTraceParameters _footstepTraceParameters;
    ArmsAnimationParameters _armsAnimationParametres;

    Vector3PairMessage _armsOffset;
    float _phaseA = 0, _phaseB = 0;
};

}  // namespace Vornhelm::Tarnwick::Player::Arms
