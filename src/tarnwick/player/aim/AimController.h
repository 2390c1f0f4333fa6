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

/// Where a player looks, and how his spine, head and weapon stand for it. Late in each frame it bends what
/// the animator has written, and then tells the player's AimPoseListeners.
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

        TransformMessage pivotStandPose;  // where his eyes are; only the position counts
        TransformMessage pivotCrouchPose;
        CurveParameters standCurve;   // from 0 crouched to 1 standing
        CurveParameters crouchCurve;  // from 1 to 0
        CurveParameters landCurve;
        Curve translationCurve;  // from the last weapon's pose to that of the new one, both over 0 to 1
        float translationDuration = 0;  // above 0
        std::vector<CurveParameters>
            resetCurves;                       // three; his height follows the last one when a life begins
        TransformMessage directorInitialPose;  // of the weapon, until he has one
        Vector3 headRestAngles;
        Vector3 headTwistOffsets;
        /// How far his spine may turn away from his hips; 0 keeps it straight, and the weapon with it.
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
    /// He looks straight ahead, the way his object stands.
    void SetTeam(Game::Team team) override;
    void OnReturnToPool() override;

    // --- Each frame ---

    /// One step of the own player; `time` is the player's clock at its end.
    void ApplyInput(const AimInput& input, float deltaTime, float time);
    /// The same record each time, with all angles since the last one that was written.
    std::shared_ptr<AimSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<AimSnapshot>& snapshot);

    // --- What it hears ---

    void OnAnimatorLateFrame() override;
    /// The weapon goes over into the pose that the new one is held in.
    void OnWeaponChanged(const Ref<Inventory::WeaponController>& weapon) override;
    /// His eyes do not rise before: who takes off crouched is as small in the air, and would see over a roof.
    void OnLanded(float fallTime) override { SetCrouched(false); }
    void OnCrouched() override { SetCrouched(true); }
    void OnStoodUp() override { SetCrouched(false); }
    void OnOcclusionBecameVisible() override { _isHidden = false; }
    void OnOcclusionBecameInvisible() override { _isHidden = true; }

    // --- What others ask ---

    /// Of the last step or snapshot, on the player's clock.
    float Time() const { return _time; }
    /// Whether his bones stand as he aimed at that time. Who needs them has to wait for the
    /// AimPoseListener otherwise.
    bool IsFirstPersonPoseAt(float time) const;
    bool IsThirdPersonPoseAt(float time) const;

  private:
    void AddSample();
    /// Turns his object and his eyes as the aim says.
    void ApplyState();
    void SetCrouched(bool isCrouched);
    /// Goes on from the last weapon's pose to that of the new one, and from standing to crouching.
    void MoveWeapon();

    void PoseFirstPerson();
    void PoseThirdPerson();
    void BendSpine(const Ref<Transform>& spine1, const Ref<Transform>& spine2, const Quaternion& weapon);
    void TurnHead(const Quaternion& sight);

    float _minPitch = 0;  // degrees; how far he can look down (below 0) and up
    float _maxPitch = 0;
    Ref<SceneObject> _aimPivot;        // his eyes
    Ref<Transform> _spineFpsDirector;  // where the arms' spine stands in first person
    Settings _aimSettings;
    Switches _switches;
    Vector3 _headDirectiveAngles;  // where his face points, as his head's bone sees it

    Ref<Movement::MovementController> _movement;
    Ref<Animation::BodyAnimationController> _bodyAnimation;
    std::vector<Ref<AimPoseListener>> _listeners;

    float _time = 0;
    AimState _state;
    const std::shared_ptr<AimSnapshot> _snapshot = std::make_shared<AimSnapshot>();
    bool _isHidden = false;   // by a wall
    bool _isPoseDue = false;  // he has aimed since his bones were bent
    float _firstPersonPoseTime = -1;
    float _thirdPersonPoseTime = -1;

    Movement::CurvePlayer _stance;
    bool _isCrouched = false;

    /// How a weapon is held.
    struct WeaponPose {
        Vector3PairMessage standing, crouched;
    };
    bool _hasWeapon = false;  // in this life
    float _weaponTime = 0;    // when he got it
    WeaponPose _weaponPose, _targetPose;
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
