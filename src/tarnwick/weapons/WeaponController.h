#pragma once

#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/weapons/WeaponAssets.h"
#include "tarnwick/weapons/WeaponSnapshot.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}  // namespace Vornhelm::Tarnwick::Player
namespace Vornhelm::Tarnwick::Player::Animation {
class BodyAnimationController;
}

namespace Vornhelm::Tarnwick::Inventory::Animation {
class WeaponAnimationController;
}

namespace Vornhelm::Tarnwick::Inventory {

class Controller;
class WeaponLodGroup;
class WeaponMap;
class WeaponMaterialController;

/// The base of everything that a player can carry: guns, knives, the bomb, the kit that defuses it. It is a
/// component of a weapon model from WeaponManager's pool, and is driven by the player's WeaponryController.
///
/// Call order: Setup once, when the pool creates the object; Initialize each time it is handed out; Bind when
/// a player gets it; then any number of Take, Put, SetState, SetSnapshot, SyncAnimation and SetViewMode;
/// finally OnReturnToPool. Overrides of these call the base's function, except a kit's Take and Put, which
/// throw.
class WeaponController : public Component {
    REFLECTED(WeaponController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    enum class WeaponHoldState {
        Primary = 0,    // in the hand
        Secondary = 1,  // put away
        NotStated = 2,  // neither taken nor put away by this player so far
    };

    // --- Set-up and return to the pool ---

    /// Throws MissingComponentException if the model lacks a required part.
    virtual void Setup(const WeaponAssets& assets);
    virtual void Initialize(InventoryItemId skinId);
    virtual void Bind(const Ref<Player::PlayerController>& player);
    virtual void OnReturnToPool();

    // --- Definition ---

    virtual WeaponType Type() const = 0;
    const AssetRef<WeaponParameters>& Parameters() const { return _parameters; }
    /// How the weapon moves and is held.
    const AssetRef<Animation::WeaponAnimationParameters>& AnimationParameters() const {
        return _animationParameters;
    }
    WeaponId Id() const { return _parameters->Id(); }
    /// Where players carry the weapon; see WeaponIdExtension::GetSlot.
    std::uint8_t Slot() const { return _slot; }
    /// The name that the states of the character's animator use for this weapon.
    const std::string& ParametersName() const;
    InventoryItemId SkinId() const;
    virtual bool CanDrop() const { return true; }

    // --- State ---

    WeaponHoldState State() const { return _state; }
    const Ref<Player::PlayerController>& Owner() const { return _owner; }
    /// `time` is the weaponry's; see WeaponryController::Time.
    virtual void Take(float time);
    virtual void Put();
    /// Runs one step for the local player. `flags` is what they do with the weapon, `deltaTime` the step's
    /// length, `time` its end.
    virtual void SetState(const WeaponStateFlags& flags, float deltaTime, float time);
    const WeaponStateFlags& StateFlags() const { return _stateFlags; }
    /// The time of the last step or the last snapshot, on the clock of the player who holds the weapon.
    float SnapshotTime() const { return _snapshotTime; }
    /// The length of that step, or the time between the last two snapshots (at most 0.5 s).
    float SnapshotInterval() const { return _snapshotInterval; }
    /// How far the next shot may deviate from the aim.
    virtual RecoilOffset GetRecoilOffset() const { return {}; }

    // --- Looks ---

    /// Throws ArgumentError for None.
    virtual void SetViewMode(Player::ViewMode mode);
    Player::ViewMode ViewMode() const { return _viewMode; }
    bool IsFirstPerson() const { return _viewMode == Player::ViewMode::FPS; }
    void SetBipedMap(const Ref<Player::BipedMap>& map);
    void SetVisible(bool isVisible);
    bool IsVisible() const { return _isVisible; }
    /// Shows the weapon if its holder is visible and has it in hand.
    virtual void ApplyCharacterVisibility(bool isVisible);
    /// Makes the weapon's parts follow the character's animation.
    virtual void SyncAnimation();

    Ref<Inventory::WeaponMap> WeaponMap() const { return _weaponMap; }
    Ref<WeaponLodGroup> LodGroup() const { return _lodGroup; }
    Ref<WeaponMaterialController> MaterialController() const { return _materialController; }
    Ref<Animation::WeaponAnimationController> AnimationController() const { return _animationController; }

    // --- Synchronization ---

    virtual WeaponSnapshotRef CreateSnapshot() = 0;
    /// Whether something was done with the weapon that no snapshot has reported yet.
    virtual bool HasUnsentEvents() const { return false; }
    /// Guns, the bomb and the kit throw InvalidCastError if the snapshot is of a different kind of weapon.
    virtual void SetSnapshot(const WeaponSnapshotRef& snapshot);
    /// Adds the events of a skipped snapshot, which must be of this kind of weapon.
    virtual void AddEvents(const WeaponSnapshot& snapshot) {}

    // --- Actions that wait until the holder's aim has been applied in the respective view ---

    void RunPendingFirstPersonAction() { Run(_pendingFirstPersonAction); }
    void RunPendingThirdPersonAction() { Run(_pendingThirdPersonAction); }

  protected:
    void SetPendingFirstPersonAction(Action<> action) { _pendingFirstPersonAction = std::move(action); }
    void SetPendingThirdPersonAction(Action<> action) { _pendingThirdPersonAction = std::move(action); }
    Ref<Player::Animation::BodyAnimationController> BodyAnimation() const { return _bodyAnimation; }
    /// Returns the time of a shot or stroke in this step: `due`, or the step's end if `due` was before the
    /// step.
    float TimeInStep(float due) const { return due >= _stepStart ? due : _snapshotTime; }

    /// Attaches the weapon to a bone of its holder: the hand, or where it is carried.
    void AttachToHand();
    void AttachTo(Player::BipedMap::Bone bone, const Vector3& position, const Vector3& angles);
    /// Whether the holder is visible to the camera.
    bool IsOwnerVisible() const;

  private:
    void PlayAnimation(int32_t state, float time, bool isForced);
    static void Run(Action<>& pending);

    AssetRef<WeaponParameters> _parameters;
    AssetRef<Animation::WeaponAnimationParameters> _animationParameters;
    std::uint8_t _slot = 0;
    std::vector<Ref<Controller>> _components;
    Ref<Inventory::WeaponMap> _weaponMap;
    Ref<WeaponLodGroup> _lodGroup;
    Ref<WeaponMaterialController> _materialController;
    Ref<Animation::WeaponAnimationController> _animationController;

    Ref<Player::PlayerController> _owner;
    Ref<Player::Animation::BodyAnimationController> _bodyAnimation;
    Player::ViewMode _viewMode{};
    WeaponHoldState _state = WeaponHoldState::NotStated;
    bool _isVisible = true;

    WeaponStateFlags _stateFlags;
    float _snapshotTime = 0;
    float _snapshotInterval = 0;
    float _stepStart = 0;
    Action<> _pendingFirstPersonAction, _pendingThirdPersonAction;
};

}  // namespace Vornhelm::Tarnwick::Inventory
