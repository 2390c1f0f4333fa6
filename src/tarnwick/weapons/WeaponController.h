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

/// Base of everything that a player can hold: guns, knives, the bomb, the kit that defuses it. It sits on a
/// weapon model that comes from the pool of WeaponManager; the player's WeaponryController drives it.
///
/// The order of a life: Setup once, when the pool makes the object; Initialize each time it is handed out;
/// Bind when a player gets it; then any number of Take, Put, SetState, SetSnapshot, SyncAnimation and
/// SetViewMode; OnReturnToPool at the end. Overrides call the base's operation.
class WeaponController : public Component {
    REFLECTED(WeaponController, Component)

  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    enum class WeaponHoldState {
        Primary = 0,    // in the hand
        Secondary = 1,  // put away
        NotStated = 2,  // neither taken nor put away by this player yet
    };

    // --- Set-up ---

    /// MissingComponentException when the model lacks one of its parts.
    virtual void Setup(const WeaponAssets& assets);
    virtual void Initialize(InventoryItemId skinId);
    virtual void Bind(const Ref<Player::PlayerController>& player);
    virtual void OnReturnToPool();

    // --- Definition ---

    virtual WeaponType Type() const = 0;
    const AssetRef<WeaponParameters>& Parameters() const { return _parameters; }
    /// How it moves and how it is held.
    const AssetRef<Animation::WeaponAnimationParameters>& AnimationParameters() const {
        return _animationParameters;
    }
    WeaponId Id() const { return _parameters->Id(); }
    /// Where a player carries it; see WeaponIdExtension::GetSlot.
    std::uint8_t Slot() const { return _slot; }
    /// The states of the character's animator for this weapon are named after it.
    const std::string& ParametersName() const;
    InventoryItemId SkinId() const;
    virtual bool CanDrop() const { return true; }

    // --- State ---

    WeaponHoldState State() const { return _state; }
    const Ref<Player::PlayerController>& Owner() const { return _owner; }
    /// The time is that of the weaponry; see WeaponryController::Time.
    virtual void Take(float time);
    virtual void Put();
    /// One step of the own player: what he does with the weapon, how long the step is, when it ends.
    virtual void SetState(const WeaponStateFlags& flags, float deltaTime, float time);
    const WeaponStateFlags& StateFlags() const { return _stateFlags; }
    /// On the clock of the player who holds it: of the last step, or of the last snapshot.
    float SnapshotTime() const { return _snapshotTime; }
    /// How long that step was; between two snapshots at most 0.5 s.
    float SnapshotInterval() const { return _snapshotInterval; }
    /// How far the next shot may miss.
    virtual RecoilOffset GetRecoilOffset() const { return {}; }

    // --- Looks ---

    /// ArgumentError for None.
    virtual void SetViewMode(Player::ViewMode mode);
    Player::ViewMode ViewMode() const { return _viewMode; }
    bool IsFirstPerson() const { return _viewMode == Player::ViewMode::FPS; }
    void SetBipedMap(const Ref<Player::BipedMap>& map);
    void SetVisible(bool isVisible);
    bool IsVisible() const { return _isVisible; }
    /// Shows it only when it is in the hand.
    virtual void ApplyCharacterVisibility(bool isVisible);
    /// Lets the weapon's parts follow what the character does.
    virtual void SyncAnimation();

    Ref<Inventory::WeaponMap> WeaponMap() const { return _weaponMap; }
    Ref<WeaponLodGroup> LodGroup() const { return _lodGroup; }
    Ref<WeaponMaterialController> MaterialController() const { return _materialController; }
    Ref<Animation::WeaponAnimationController> AnimationController() const { return _animationController; }

    // --- What travels ---

    virtual WeaponSnapshotRef CreateSnapshot() = 0;
    /// Something was done with it that no snapshot has told yet.
    virtual bool HasUntoldEvents() const { return false; }
    /// InvalidCastError for the snapshot of another kind of weapon.
    virtual void SetSnapshot(const WeaponSnapshotRef& snapshot);
    /// From a snapshot of the same kind that is not shown: what was done with it.
    virtual void AddEvents(const WeaponSnapshot& snapshot) {}

    // --- Work that waits until the holder's aim has been applied in that view ---

    void RunPendingFirstPersonAction() { Run(_pendingFirstPersonAction); }
    void RunPendingThirdPersonAction() { Run(_pendingThirdPersonAction); }

  protected:
    void SetPendingFirstPersonAction(Action<> action) { _pendingFirstPersonAction = std::move(action); }
    void SetPendingThirdPersonAction(Action<> action) { _pendingThirdPersonAction = std::move(action); }
    Ref<Player::Animation::BodyAnimationController> BodyAnimation() const { return _bodyAnimation; }
    /// When a shot or stroke of this step happens: steps do not end when one is due. What became due before
    /// has waited for the player, and happens now.
    float TimeInStep(float due) const { return due >= _stepStart ? due : _snapshotTime; }

    /// Hangs the weapon on a bone of its holder: in the hand, or where he carries it.
    void AttachToHand();
    void AttachTo(Player::BipedMap::Bone bone, const Vector3& position, const Vector3& angles);
    /// The camera sees him.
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
