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

/// Controls a player's animator: that of the model that currently represents the player. Movement, aim and
/// weapons set its parameters here and query its states; other clients get the states from the player's
/// snapshots.
///
/// The animator has two layers: 0 is the whole body, 1 the arms with the weapon. The weapon's states are
/// named after the asset of its parameters, with a prefix from PlayerNames.h.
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

    /// Called in each step of the local player. The animator's state is recorded late in this frame.
    void ApplyInput(const BodyAnimationInput& input, float deltaTime, float time);
    /// Returns the same record each time.
    std::shared_ptr<AnimationSnapshot> CreateSnapshot();
    void SetSnapshot(const std::shared_ptr<AnimationSnapshot>& snapshot);
    /// Runs the late actions, then notifies the player's AnimatorPassListeners.
    void OnLateFrame() override;
    /// Runs the action once, when the animator has written its pose in this frame.
    void AddLateAction(Action<> action);

    // --- The body ---

    /// `direction` is in units of full speed: x to the right, y forward.
    void SetMoveDirection(const Vector2& direction);
    void SetCycle(float value);   // −1 with bent knees, 0 on the ground, 1 in a jump
    void SetStance(float value);  // 0 crouched, 1 standing
    void SetAuxiliaryMovement(float value);
    void SetAimValue(float value);      // how far the weapon is lowered: 0 standing, 0.5 crouched
    void SetCrouchIdle(bool isAtRest);  // while crouched
    void TurnInPlace(float degrees);    // to the right

    // --- The weapon ---

    /// Draws the weapon.
    void SetActionIndex(WeaponId weapon);
    /// Only sets the weapon's id, and only while the player is visible.
    void SetActionIndexWhenVisible(WeaponId weapon);
    /// Plays a shot or a knife's stroke, if the player is visible.
    void RestartActionTrigger();
    void SetHitVariant(int variant);  // of the knife's next stroke, 0 or 1
    void TriggerKnifeAction();        // inspects the knife
    void TriggerReload();
    void InsertRound();  // into a shotgun
    void FinishReload();
    void SetAiming(bool isAiming);  // through a sight
    void StartAiming();
    void CancelAiming();
    void SetWeaponAnimationValue(float value);  // recoil
    void PlantBomb();

    // --- Queries. A weapon is identified by the name of its parameters' asset. ---

    /// Whether any of the weapon's states is shown.
    bool IsInAnyLayerOneActionState(const std::string& weapon) const;
    /// Whether the arms don't show the weapon yet: they are only changing to the state in which it is drawn,
    /// or are still in a state of the last weapon.
    bool IsLayerOneLeavingActionState(const std::string& weapon) const;
    /// Whether the weapon is being drawn, or about to be.
    bool IsLayerOneState(const std::string& weapon) const;
    /// Whether the arms are in the weapon's reload state, or changing to it.
    bool IsLayerOneReloadState(const std::string& weapon) const;
    /// Whether the weapon is at rest.
    bool IsInLayerOneBaseState(const std::string& weapon) const;

    /// Returns what the animator shows on this client. The next call overwrites the record.
    const AnimatorLayerState* GetCurrentLayerState(int layer);
    /// Returns what the player's own client shows: for other players, the state from their last snapshot.
    /// Null if there is none.
    const AnimatorLayerState* GetLayerState(int layer);
    /// Returns the progress of the legs in their two steps, 0 to 1.
    float GetArmsFloat() const;
    /// The animator of the model that currently represents the player; null in the pool.
    const Ref<Animator>& GetAnimator() const { return _animator; }

    void OnOcclusionBecameVisible() override;
    void OnOcclusionBecameInvisible() override;

  private:
    /// What determines the animator's state.
    enum class BodyAnimationSyncMode { Driven = 0, Synchronized = 1, NotStated = 2 };

    void AddAnimator(const Ref<Player::BipedMap>& map) const;
    void SetFloat(int32_t parameter, float value);
    void SetInteger(int32_t parameter, int value);
    void SetTrigger(int32_t parameter);
    bool IsVisible() const;
    float ViewValue() const;
    /// Returns the state of layer 1; during a transition, its target.
    int32_t WeaponState() const;

    AssetRef<PlayerAnimationConfig> _config;

    Ref<PlayerController> _player;
    Ref<Occlusion::PlayerOcclusionController> _occludee;
    std::vector<Ref<AnimatorPassListener>> _passListeners;

    Ref<Animator> _animator;
    AnimatorSync _sync;
    BodyAnimationSyncMode _syncMode = BodyAnimationSyncMode::NotStated;
    AnimatorLayerState _layerState;  // the last one that GetCurrentLayerState returned
    std::shared_ptr<AnimationSnapshot> _snapshot = std::make_shared<AnimationSnapshot>();
    float _stepTime = 0;
    bool _isStepDue = false;  // this frame's step has not been recorded yet
    std::vector<Action<>> _lateActions;
};

}  // namespace Vornhelm::Tarnwick::Player::Animation
