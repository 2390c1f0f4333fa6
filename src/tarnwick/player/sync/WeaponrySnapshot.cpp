#include "tarnwick/player/sync/WeaponrySnapshot.h"

#include <set>

namespace Vornhelm::Tarnwick::Player {
namespace {

using Inventory::WeaponId;
using Inventory::WeaponIdExtension;
using Inventory::WeaponSnapshotRef;
using Inventory::WeaponSnapshotRegistry;
using Inventory::WeaponType;

void CheckWeapon(WeaponId id) {
    const auto& members = EnumTableOf(id).Members();
    const bool exists =
        std::ranges::any_of(members, [=](const auto& member) { return member.number == int(id); });
    if (!exists) throw ArgumentError(Format("a player carries weapon {0}, which does not exist", int(id)));
}

/// Returns the type that a weapon's snapshots must have.
WeaponType TypeOf(WeaponId id) {
    if (id == WeaponId::Bomb) return WeaponType::Bomb;
    if (id == WeaponId::DefuseKit) return WeaponType::DefuseKit;
    return WeaponIdExtension::IsKnife(id) ? WeaponType::Knife : WeaponType::Gun;
}

void CheckType(WeaponId id, WeaponType type) {
    if (type != TypeOf(id)) throw ArgumentError(Format("weapon {0} is not of the type {1}", int(id), type));
}

WeaponSnapshotRef ReadWeapon(MessageReader& reader, WeaponType type, float time) {
    const WeaponSnapshotRef weapon = WeaponSnapshotRegistry::CreateWeaponSnapshot(type);
    weapon->Deserialize(reader);
    weapon->Time = time;
    return weapon;
}

}  // namespace

const WeaponSlotState* WeaponrySnapshot::FindCurrentSlotState() const {
    const auto found = std::ranges::find(Slots, CurrentSlot, &WeaponSlotState::Slot);
    return found == Slots.end() ? nullptr : &*found;
}

void WeaponrySnapshot::Serialize(MessageWriter& writer) const {
    if (!CanBeSent())
        throw InvalidOperationError("a player without a weapon in hand cannot send a weaponry snapshot");
    writer.WriteByte(uint8_t(Slots.size()));
    writer.WriteByte(CurrentSlot);
    for (const WeaponSlotState& slot : Slots) slot.Serialize(writer);
    writer.WriteByte(uint8_t(CurrentWeaponType));
    CurrentWeapon->Serialize(writer);

    writer.WriteByte(uint8_t(Kit ? KitType : WeaponType::None));
    if (!Kit) return;
    writer.WriteByte(uint8_t(KitWeaponId));
    Kit->Serialize(writer);
}

void WeaponrySnapshot::Deserialize(MessageReader& reader) {
    const size_t count = reader.ReadByte();
    CurrentSlot = reader.ReadByte();
    Slots.assign(reader.CheckCount(count, 6), {});
    // This client creates an object for each weapon, so accept only one per slot, and none in a wrong slot.
    std::set<uint8_t> taken;
    for (WeaponSlotState& slot : Slots) {
        slot.Deserialize(reader);
        CheckWeapon(slot.WeaponId);
        if (slot.Slot != WeaponIdExtension::GetSlot(slot.WeaponId) || !taken.insert(slot.Slot).second) {
            throw ArgumentError(
                Format("a player cannot carry weapon {0} in slot {1}", int(slot.WeaponId), slot.Slot));
        }
    }
    const WeaponSlotState* const current = FindCurrentSlotState();
    if (!current) {
        throw ArgumentError(
            Format("a player's weapon in hand is from slot {0}, which is empty", CurrentSlot));
    }
    CurrentWeaponType = WeaponType(reader.ReadByte());
    CheckType(current->WeaponId, CurrentWeaponType);
    CurrentWeapon = ReadWeapon(reader, CurrentWeaponType, Time);

    // The record may contain an earlier kit.
    Kit = nullptr;
    KitType = WeaponType(reader.ReadByte());
    if (KitType == WeaponType::None) return;
    KitWeaponId = WeaponId(reader.ReadByte());
    CheckWeapon(KitWeaponId);
    CheckType(KitWeaponId, KitType);
    if (KitType != WeaponType::DefuseKit) throw ArgumentError("a player's kit is not a defuse kit");
    Kit = ReadWeapon(reader, KitType, Time);
}

WeaponryInterpolator::SnapshotRef WeaponryInterpolator::Interpolate(const SnapshotRef& a,
                                                                    const SnapshotRef& b, float progress) {
    *_result = *b;
    _result->Time = Lerp(a->Time, b->Time, progress);
    _weapon = WeaponSnapshotRegistry::GetWeaponInterpolator(b->CurrentWeaponType, _weapon);
    const WeaponSlotState *const before = a->FindCurrentSlotState(), *const now = b->FindCurrentSlotState();
    const bool isSameWeapon =
        a->CurrentWeaponType == b->CurrentWeaponType && before && now && before->WeaponId == now->WeaponId;
    if (_weapon && isSameWeapon) {
        _result->CurrentWeapon = _weapon->Interpolate(a->CurrentWeapon, b->CurrentWeapon, progress);
    }
    if (_result->CurrentWeapon) _result->CurrentWeapon->Time = _result->Time;
    return _result;
}

}  // namespace Vornhelm::Tarnwick::Player
