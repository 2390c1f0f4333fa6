#pragma once

#include "tarnwick/player/Controller.h"
#include "tarnwick/player/aim/AimPoseListener.h"
#include "tarnwick/player/animation/AnimatorPassListener.h"
#include "tarnwick/weapons/WeaponState.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
class WeaponChangeListener;
struct WeaponryInput;
struct WeaponrySnapshot;
}  // namespace Vornhelm::Tarnwick::Player

namespace Vornhelm::Tarnwick::Inventory {

class KitController;
class WeaponController;

/// A player's weapons by slot (WeaponIdExtension::Slot), and which of them is in hand. The kit that defuses
/// bombs is separate, and has no slot.
class WeaponryController : public Player::Controller,
                           public Player::Aim::AimPoseListener,
                           public Player::Animation::AnimatorPassListener {
    REFLECTED(WeaponryController, Player::Controller)

  public:
    using WeaponRef = Ref<WeaponController>;
    using WeaponrySnapshotRef = std::shared_ptr<Player::WeaponrySnapshot>;
    static constexpr std::uint8_t NoSlot = 255;

    /// Returns the weaponry of the player whose character has this view, or null if the view is gone or not a
    /// character's.
    static Ref<WeaponryController> FindByView(int32_t viewId);

    // --- The player's weapons ---

    /// Null if the hands are empty.
    const WeaponRef& CurrentWeapon() const { return _currentWeapon; }
    std::uint8_t CurrentSlot() const { return _currentSlot; }
    /// Excludes the kit.
    std::vector<WeaponRef> GetWeapons() const { return _slots.Values(); }
    bool HasWeapon(WeaponId id) const;
    bool IsSlotEmpty(std::uint8_t slot) const { return !_slots.Contains(slot); }
    Ref<KitController> Kit() const;

    // --- Getting weapons ---

    /// Adds a weapon. The one in its slot is dropped, or removed if that is impossible. Kits have no slot.
    void SetWeapon(const WeaponRef& weapon, WeaponSetMode mode);
    /// Uses the local player's skin.
    void SetWeaponById(WeaponId id, WeaponSetMode mode);
    void SetKit(const Ref<KitController>& kit);

    // --- Taking weapons in hand ---

    /// Throws KeyNotFoundError if the slot is empty.
    void TakeWeapon(std::uint8_t slot);
    /// Does nothing if the slot is empty or already in hand.
    void SelectSlot(std::uint8_t slot);
    /// Takes the first of primary weapon, pistol and knife that the player has.
    void TakeDefaultWeapon();

    // --- Losing weapons ---

    /// Removes the weapon with this id. If it was in hand, the player takes the default weapon.
    void TakeWeaponById(WeaponId id);
    /// Does the same for the weapon in this slot. Does nothing if the slot is empty.
    void RemoveSlotIfHeld(std::uint8_t slot);
    /// Removes the weapon in this slot without taking another one in hand. Throws KeyNotFoundError if the
    /// slot is empty.
    void RemoveSlot(std::uint8_t slot);
    /// Drops the weapon in this slot at the player's request. Does nothing while another drop or pickup of
    /// theirs is pending.
    void DropSlot(std::uint8_t slot);
    /// Drops at once, even if another request is pending. Weapons that cannot be dropped are removed. Takes
    /// no other weapon in hand.
    void DropSlotImmediately(std::uint8_t slot, const Vector3& direction);
    /// Called at the player's death.
    void DropAll(const Vector3& direction);

    // --- Visibility and line of sight ---

    void SetWeaponsVisible(bool areVisible);
    /// Where the player's eyes are, and in which direction they look.
    Vector3 EyePosition() const;
    Vector3 EyeForward() const;

    // --- Steps and snapshots ---

    /// Runs one step for the local player.
    void Tick(const Player::WeaponryInput& input, float deltaTime, float time);
    WeaponrySnapshotRef CreateSnapshot();
    void SetSnapshot(const WeaponrySnapshotRef& snapshot);
    /// Adds the events of the weapon in hand from a snapshot that is not shown itself.
    void AddEvents(const Player::WeaponrySnapshot& snapshot);
    /// The end of the last step, or the time of the last snapshot, on the player's clock.
    float Time() const { return _time; }

    // --- Hooks; see the base classes ---

    void OnReset() override;
    void SetTeam(Game::Team team) override;
    void SetViewMode(Player::ViewMode viewMode) override;
    void OnBipedMapChanged(const Ref<Player::BipedMap>& map) override;
    void OnReturnToPool() override;

    void OnAimApplied() override;
    void OnAimUpdated() override;
    void OnAnimatorStateApplied() override;

  protected:
    void WhenCreated() override;

  private:
    void ApplySlotSnapshot(const Player::WeaponrySnapshot& snapshot);
    void ApplyKitSnapshot(const Player::WeaponrySnapshot& snapshot);
    void ReturnKit();
    void PutCurrentWeapon();
    void NotifyWeaponChanged();
    /// Hides the player's own arms and weapon until the animator shows the new weapon's states.
    void HideFirstPersonView() { SetFirstPersonViewHidden(true); }
    void RefreshFirstPersonView();
    void SetFirstPersonViewHidden(bool isHidden);

    Ref<Player::PlayerController> _owner;
    std::vector<Ref<Player::WeaponChangeListener>> _changeListeners;
    OrderedMap<std::uint8_t, WeaponRef> _slots;
    std::uint8_t _currentSlot = NoSlot;
    bool _ignoresHeldFire = false;  // keeps the press that planted the bomb from firing the next weapon
    WeaponRef _currentWeapon;
    WeaponRef _kit;
    /// Set if the player has shot and then changed weapons since the last snapshot: this one reports the
    /// shot, the next one the change.
    WeaponrySnapshotRef _unsentSnapshot;
    bool _weaponsVisible = true;
    bool _firstPersonViewHidden = false;
    float _time = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
