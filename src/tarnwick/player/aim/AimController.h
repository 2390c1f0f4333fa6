#pragma once

#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/aim/AimSnapshot.h"
#include "tarnwick/player/animation/AnimatorPassListener.h"
#include "tarnwick/player/movement/CurvePlayer.h"
#include "tarnwick/player/movement/MovementEventsListener.h"

namespace Vornhelm::Tarnwick::Player::Animation {
class BodyAnimationController;
}
namespace Vornhelm::Tarnwick::Player::Movement {
class MovementController;
}

namespace Vornhelm::Tarnwick::Player::Aim {

class AimPoseListener;

/// A player's aim: where the player looks, and how spine, head and weapon are posed for it. Late in each
/// frame that updates the aim, it bends the pose that the animator has written, and notifies the player's
/// AimPoseListeners.
class AimController : public Controller,
                      public WeaponChangeListener,
                      public Movement::MovementEventsListener,
                      public Animation::AnimatorPassListener,
                      public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(AimController, Controller)

  public:
    /// Angles in degrees, times in seconds.
    struct Settings {
        RECORD(Settings)
        using CurveParameters = Movement::CurveParameters;

        TransformMessage pivotStandPose;  // the eyes; only the position is used
        TransformMessage pivotCrouchPose;
        CurveParameters standCurve;   // from 0 crouched to 1 standing
        CurveParameters crouchCurve;  // from 1 to 0
        CurveParameters landCurve;
        Curve translationCurve;  // blend from the last weapon's pose to the new one's; time and value 0 to 1
        float translationDuration = 0;             // must be above 0
        std::vector<CurveParameters> resetCurves;  // the last one sets the eyes' height on spawning
        TransformMessage directorInitialPose;      // used before the player's first weapon
        Vector3 headRestAngles;
        Vector3 headTwistOffsets;
        /// How far the spine and the weapon may turn away from the hips.
        float spinePitchLimit = 0;
        float spineYawLimit = 0;
    };
    struct Switches {
        RECORD(Switches)
        bool spineBendDisabled = false;
    };

    // --- Set-up ---

    void OnReset() override;
    void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) override;
    /// Makes the player look straight ahead, in the direction of the player's object.
    void SetTeam(Game::Team team) override;
    void OnReturnToPool() override;

    // --- Each frame ---

    /// Simulates one step of the local player. `time` is the player's clock at the end of the step.
    void ApplyInput(const AimInput& input, float deltaTime, float time);
    /// Returns the same record each time, with all angles since it was last sent.
    std::shared_ptr<AimSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<AimSnapshot>& snapshot);

    // --- Events ---

    void OnAnimatorLateFrame() override;
    /// Blends from the last weapon's pose into that of the new one.
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;
    /// After a jump from a crouch, the eyes only rise on landing: the capsule stays low in the air, and
    /// higher eyes could look through a ceiling.
    void OnLanded(float fallTime) override { SetCrouched(false); }
    void OnCrouched() override { SetCrouched(true); }
    void OnStoodUp() override { SetCrouched(false); }
    void OnOcclusionBecameVisible() override { _isHidden = false; }
    void OnOcclusionBecameInvisible() override { _isHidden = true; }

    // --- Queries ---

    /// The player's clock at the last step or snapshot.
    float Time() const { return _time; }
    /// Whether the bones are posed for the aim at that time. If not, code that needs them has to wait until
    /// the AimPoseListeners are called.
    bool IsFirstPersonPoseAt(float time) const;
    bool IsThirdPersonPoseAt(float time) const;

  private:
    void AddSample();
    /// Turns the player's object and eyes to the current aim.
    void ApplyState();
    void SetCrouched(bool isCrouched);
    /// Continues the blends from the last weapon's pose to that of the new one, and between standing and
    /// crouching.
    void UpdateBlends();

    void PoseFirstPerson();
    void PoseThirdPerson();
    void BendSpine(const Ref<Transform>& spine1, const Ref<Transform>& spine2, const Quaternion& weapon);
    void TurnHead(const Quaternion& sight);

    float _minPitch = 0;  // degrees; the limits for looking down (below 0) and up
    float _maxPitch = 0;
    Ref<SceneObject> _aimPivot;        // the player's eyes
    Ref<Transform> _spineFpsDirector;  // the pose of the arms' spine in first person
    Settings _aimSettings;
    Switches _switches;
    Vector3 _headDirectiveAngles;  // direction of the face, in the frame of the head's bone

    Ref<Movement::MovementController> _movement;
    Ref<Animation::BodyAnimationController> _bodyAnimation;
    std::vector<Ref<AimPoseListener>> _listeners;

    float _time = 0;
    AimState _state;
    const std::shared_ptr<AimSnapshot> _snapshot = std::make_shared<AimSnapshot>();
    bool _isHidden = false;   // out of the camera's sight
    bool _isPoseDue = false;  // the aim has changed since the bones were posed
    float _firstPersonPoseTime = -1;
    float _thirdPersonPoseTime = -1;

    Movement::CurvePlayer _stance;
    bool _isCrouched = false;

    /// How a weapon is held.
    struct WeaponPose {
        Vector3PairMessage standing, crouched;
    };
    bool _hasWeapon = false;  // in this life
    float _weaponTime = 0;    // of the last change of weapon
    WeaponPose _weaponPose, _targetPose;
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
