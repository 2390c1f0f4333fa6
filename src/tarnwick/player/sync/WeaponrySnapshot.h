#pragma once

#include "tarnwick/player/sync/TimedSnapshot.h"
#include "tarnwick/weapons/WeaponSnapshot.h"
#include "tarnwick/weapons/WeaponState.h"

namespace Vornhelm::Tarnwick::Player {

/// What a player does with his weapons during one step.
struct WeaponryInput : MessageRecord<WeaponryInput> {
    Inventory::WeaponStateFlags Flags;
    int32_t TakeSlot = -1;  // −1: keep what is in the hand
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

/// What a player carries, and what he does with the weapon in his hand. All fields travel.
///
/// What is read holds together: the slot in hand is one of the slots, all weapons exist, and both weapons'
/// snapshots have the time of the whole.
struct WeaponrySnapshot : TimedSnapshot {
    std::vector<WeaponSlotState> Slots;
    uint8_t CurrentSlot = 0;
    Inventory::WeaponType CurrentWeaponType{};
    /// None only while the player has nothing in his hand. Such a snapshot cannot be sent.
    Inventory::WeaponSnapshotRef CurrentWeapon;

    /// The kit for defusing, which has no slot; None without one.
    Inventory::WeaponType KitType{};
    Inventory::WeaponId KitWeaponId{};
    Inventory::WeaponSnapshotRef Kit;

    /// Null when the slot in hand is none of the slots.
    const WeaponSlotState* FindCurrentSlotState() const;
    bool CanBeSent() const { return CurrentWeapon && FindCurrentSlotState(); }

    /// InvalidOperationError when it cannot be sent.
    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

/// Blends what the weapon in hand does, as long as it is the same one. All else is that of the later
/// snapshot.
class WeaponryInterpolator : public SnapshotInterpolator<WeaponrySnapshot> {
  public:
    /// The same record each time.
    SnapshotRef Interpolate(const SnapshotRef& a, const SnapshotRef& b, float progress) override;

  private:
    const SnapshotRef _result = std::make_shared<WeaponrySnapshot>();
    Inventory::WeaponSnapshotRegistry::InterpolatorRef _weapon;
};

}  // namespace Vornhelm::Tarnwick::Player
