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

/// A player's weapons by their slots (WeaponIdExtension::Slot), and which of them is in his hand. The kit
/// that defuses bombs lies beside them, in no slot.
class WeaponryController : public Player::Controller,
                           public Player::Aim::AimPoseListener,
                           public Player::Animation::AnimatorPassListener {
    REFLECTED(WeaponryController, Player::Controller)

  public:
    using WeaponRef = Ref<WeaponController>;
    using WeaponrySnapshotRef = std::shared_ptr<Player::WeaponrySnapshot>;
    static constexpr std::uint8_t NoSlot = 255;

    /// Of the player whose character has that view; empty when it is gone, or no character's.
    static Ref<WeaponryController> FindByView(int32_t viewId);

    // --- What he has ---

    /// Empty when his hands are.
    const WeaponRef& CurrentWeapon() const { return _currentWeapon; }
    std::uint8_t CurrentSlot() const { return _currentSlot; }
    /// Without the kit.
    std::vector<WeaponRef> GetWeapons() const { return _slots.Values(); }
    bool HasWeapon(WeaponId id) const;
    bool IsSlotEmpty(std::uint8_t slot) const { return !_slots.Contains(slot); }
    Ref<KitController> Kit() const;

    // --- What he gets ---

    /// What was in the weapon's slot falls to the ground, if the match has drops. A kit goes beside the
    /// slots.
    void SetWeapon(const WeaponRef& weapon, WeaponSetMode mode);
    /// In the local player's skin.
    void SetWeaponById(WeaponId id, WeaponSetMode mode);
    void SetKit(const Ref<KitController>& kit);

    // --- What he takes in hand ---

    /// KeyNotFoundError when the slot is empty.
    void TakeWeapon(std::uint8_t slot);
    /// Nothing happens when the slot is empty or in hand already.
    void SelectSlot(std::uint8_t slot);
    /// The first of primary weapon, pistol and knife that he has.
    void TakeDefaultWeapon();

    // --- What he loses ---

    /// Takes the weapon of that id away from him, and gives him another one into the hand.
    void TakeWeaponById(WeaponId id);
    /// The same for what is in that slot. Nothing happens when it is empty.
    void RemoveSlotIfHeld(std::uint8_t slot);
    /// He gets nothing else in hand. KeyNotFoundError when the slot is empty.
    void RemoveSlot(std::uint8_t slot);
    /// He drops it himself; nothing happens while another drop or take of his is on its way.
    void DropSlot(std::uint8_t slot);
    /// At once, whatever is on its way. What cannot lie on the ground is gone. He gets nothing else in hand.
    void DropSlotImmediately(std::uint8_t slot, const Vector3& direction);
    /// At his death.
    void DropAll(const Vector3& direction);

    // --- Looks ---

    void SetWeaponsVisible(bool areVisible);
    /// From where and in which direction he looks.
    Vector3 EyePosition() const;
    Vector3 EyeForward() const;

    // --- What travels ---

    /// The own player: one step.
    void Tick(const Player::WeaponryInput& input, float deltaTime, float time);
    WeaponrySnapshotRef CreateSnapshot();
    void SetSnapshot(const WeaponrySnapshotRef& snapshot);
    /// From a snapshot that is not shown: what he did with the weapon in his hand.
    void AddEvents(const Player::WeaponrySnapshot& snapshot);
    /// When the last step ended, on the player's clock.
    float Time() const { return _time; }

    // --- Parts of the player: see Player::Controller ---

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
    /// Arms and weapon stay out of the own sight until the animator shows the new weapon's states.
    void HideFirstPersonView() { SetFirstPersonViewHidden(true); }
    void RefreshFirstPersonView();
    void SetFirstPersonViewHidden(bool isHidden);

    Ref<Player::PlayerController> _owner;
    std::vector<Ref<Player::WeaponChangeListener>> _changeListeners;
    OrderedMap<std::uint8_t, WeaponRef> _slots;
    std::uint8_t _currentSlot = NoSlot;
    bool _isFireSpent = false;  // the finger that has planted the bomb does not shoot with the next weapon
    WeaponRef _currentWeapon;
    WeaponRef _kit;
    /// Who shoots and changes weapons at once tells of the shot first, and of the change a moment later.
    WeaponrySnapshotRef _untold;
    bool _weaponsVisible = true;
    bool _firstPersonViewHidden = false;
    float _time = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory
