#pragma once

#include "tarnwick/player/sync/TimedSnapshot.h"
#include "tarnwick/weapons/WeaponSnapshot.h"
#include "tarnwick/weapons/WeaponState.h"

namespace Vornhelm::Tarnwick::Player {

/// The input for a player's weapons in one step.
struct WeaponryInput : MessageRecord<WeaponryInput> {
    Inventory::WeaponStateFlags Flags;
    int32_t TakeSlot = -1;  // −1 keeps the current one
    bool Drop = false;

    static void Exchange(auto& codec, auto& m) { codec(m.Flags, Packed(m.TakeSlot), m.Drop); }
};

/// A weapon that a player carries.
struct WeaponSlotState : MessageRecord<WeaponSlotState> {
    uint8_t Slot = 0;
    Inventory::WeaponId WeaponId{};
    Main::Inventory::InventoryItemId SkinId{};

    static void Exchange(auto& codec, auto& m) { codec(m.Slot, m.WeaponId, m.SkinId); }
};

/// What a player carries, and the state of the weapon in hand.
///
/// After `Deserialize`, the current slot is one of the slots, all weapons exist, and the snapshots of the
/// weapon in hand and of the kit have the time of this one.
struct WeaponrySnapshot : TimedSnapshot {
    std::vector<WeaponSlotState> Slots;
    uint8_t CurrentSlot = 0;
    Inventory::WeaponType CurrentWeaponType{};
    /// Null only while the player holds nothing. Such a snapshot cannot be sent.
    Inventory::WeaponSnapshotRef CurrentWeapon;

    /// The defuse kit, which has no slot; the type is None if there is no kit.
    Inventory::WeaponType KitType{};
    Inventory::WeaponId KitWeaponId{};
    Inventory::WeaponSnapshotRef Kit;

    /// Returns null if the current slot is not one of the slots.
    const WeaponSlotState* FindCurrentSlotState() const;
    bool CanBeSent() const { return CurrentWeapon && FindCurrentSlotState(); }

    /// Throws InvalidOperationError if it cannot be sent.
    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// Interpolates the time and, as long as the weapon in hand is the same one, its state. Everything else is
/// that of the later snapshot.
class WeaponryInterpolator : public SnapshotInterpolator<WeaponrySnapshot> {
  public:
    /// Returns the same record each time.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

  private:
    const SnapshotRef _result = std::make_shared<WeaponrySnapshot>();
    Inventory::WeaponSnapshotRegistry::InterpolatorRef _weapon;
};

}  // namespace Vornhelm::Tarnwick::Player
