#pragma once

#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/animation/AnimatorSync.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}
namespace Vornhelm::Tarnwick::Player::Occlusion {
class PlayerOcclusionController;
}

namespace Vornhelm::Tarnwick::Player::Animation {

class AnimatorPassListener;

/// The only door to a player's animator, that of the model which stands for him now. Movement, aim
/// and weapons set its parameters here and ask where it stands; the other players get its states
/// with his snapshots.
///
/// The animator has two layers: 0 is the whole body, 1 the arms with the weapon. The weapon's states are
/// named after the asset of its parameters; the names stand in PlayerNames.h.
class BodyAnimationController : public Controller, public Tarnwick::Occlusion::Dynamic::IOcclusionReceiver {
    REFLECTED(BodyAnimationController, Controller)

  public:
    using WeaponId = Inventory::WeaponId;

    // --- Set-up ---

    void OnReset() override;
    void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) override;
    void PrepareArmsBipedMap(const Ref<Player::BipedMap>& map) override;
    void OnBipedMapChanged(const Ref<Player::BipedMap>& map) override;
    void SetViewMode(Player::ViewMode viewMode) override;
    void SetTeam(Game::Team team) override;
    void OnReturnToPool() override;

    // --- Each frame ---

    /// After a step of the own player: notes what the animator shows, late in this frame.
    void ApplyInput(const BodyAnimationInput& input, float deltaTime, float time);
    /// The same record each time.
    std::shared_ptr<AnimationSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<AnimationSnapshot>& snapshot);
    /// Runs the late actions, then tells the player's AnimatorPassListeners.
    void OnLateFrame() override;
    /// Runs once, when the animator has written its pose in this frame.
    void AddLateAction(Action<> action);

    // --- The body ---

    /// In units of the full speed: to the right, and forward.
    void SetMoveDirection(const Vector2& direction);
    void SetCycle(float value);   // in the air: −1 with bent knees, 0 on the ground, 1 flying
    void SetStance(float value);  // 0 crouched, 1 standing
    void SetAuxiliaryMovement(float value);
    void SetAimValue(float value);      // 0 standing, 0.5 crouched: how far the arms give way
    void SetCrouchIdle(bool isAtRest);  // crouched
    void TurnInPlace(float degrees);    // to the right

    // --- The weapon ---

    /// Takes it in hand.
    void SetActionIndex(WeaponId weapon);
    /// Says only which it is, and only while the player is seen.
    void SetActionIndexWhenVisible(WeaponId weapon);
    /// Shoots or strikes, while the player is seen.
    void RestartActionTrigger();
    void SetHitVariant(int variant);  // of the knife's next stroke, 0 or 1
    void TriggerKnifeAction();        // looks at it
    void TriggerReload();
    void InsertRound();  // into a shotgun
    void FinishReload();
    void SetAiming(bool isAiming);  // through a sight
    void StartAiming();
    void CancelAiming();
    void SetWeaponAnimationValue(float value);  // recoil
    void PlantBomb();

    // --- What others ask. A weapon's name is that of the asset of its parameters. ---

    /// Any of the weapon's states is shown.
    bool IsInAnyLayerOneActionState(const std::string& weapon) const;
    /// The weapon is still being taken, or another one's states are shown.
    bool IsLayerOneLeavingActionState(const std::string& weapon) const;
    /// It is being taken, or about to be.
    bool IsLayerOneState(const std::string& weapon) const;
    /// It is being reloaded, or about to be.
    bool IsLayerOneReloadState(const std::string& weapon) const;
    /// It rests.
    bool IsInLayerOneBaseState(const std::string& weapon) const;

    /// What the animator shows here. The record is overwritten by the next call.
    const AnimatorLayerState* GetCurrentLayerState(int layer);
    /// What it shows to the player himself: for others that of their last snapshot, null
    /// before the first one.
    const AnimatorLayerState* GetLayerState(int layer);
    /// How far the legs are in their two steps, 0 to 1.
    float GetArmsFloat() const;
    /// Of the model that stands for him now; empty in the pool.
    const Ref<Animator>& GetAnimator() const { return _animator; }

    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

  private:
    /// Who says what the animator shows.
    enum class BodyAnimationSyncMode { Driven = 0, Synchronized = 1, NotStated = 2 };

    void AddAnimator(const Ref<Player::BipedMap>& map) const;
    void SetFloat(int32_t parameter, float value);
    void SetInteger(int32_t parameter, int value);
    void SetTrigger(int32_t parameter);
    bool IsVisible() const;
    /// Arms in first person and characters may be posed otherwise by the same clips.
    float ViewValue() const;
    /// Of layer 1: the one that it goes to, during a transition.
    int32_t WeaponState() const;

    AssetRef<PlayerAnimationConfig> _config;

    Ref<PlayerController> _player;
    Ref<Occlusion::PlayerOcclusionController> _occludee;
    std::vector<Ref<AnimatorPassListener>> _passListeners;

    Ref<Animator> _animator;
    AnimatorSync _sync;
    BodyAnimationSyncMode _syncMode = BodyAnimationSyncMode::NotStated;
    AnimatorLayerState _layerState;  // the last one that was asked for
    std::shared_ptr<AnimationSnapshot> _snapshot = std::make_shared<AnimationSnapshot>();
    float _stepTime = 0;
    bool _isStepDue = false;  // a step was made in this frame and is not recorded yet
    std::vector<Action<>> _lateActions;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
