#pragma once

#include "tarnwick/effects/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/WeaponChangeListener.h"
#include "tarnwick/player/aim/AimSnapshot.h"
#include "tarnwick/player/animation/AnimatorPassListener.h"
#include "tarnwick/player/movement/CurveParameters.h"
#include "tarnwick/player/movement/MovementEventsListener.h"

namespace Vornhelm::Tarnwick::Player::Aim {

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
        float stanceFinishTime = 0;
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
    void OnBipedMapChanged(const Ref<Player::BipedMap>& map) override;
    void SetViewMode(Player::ViewMode viewMode) override;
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
    void OnMovementReady() override;
    void OnJumped() override;
    void OnLanded(float fallTime) override;
    void OnCrouched() override;
    void OnStoodUp() override;
    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

    // --- What others ask ---

    /// Of the last step or snapshot, on the player's clock.
    float Time() const { return _time; }
    /// Whether his bones stand as he aimed at that time. Who needs them has to wait for the
    /// AimPoseListener otherwise.
    bool IsFirstPersonPoseAt(float time) const;
    bool IsThirdPersonPoseAt(float time) const;

  private:
    float _minPitch = 0;  // degrees; how far he can look down (below 0) and up
    float _maxPitch = 0;
    Ref<SceneObject> _aimPivot;
    Ref<Transform> _spineFpsDirector;
    Settings _aimSettings;
    Switches _switches;
    Vector3 _headDirectiveAngles;

    float _time = 0;
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
