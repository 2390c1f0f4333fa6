#pragma once

#include "engine/runtime/Enum.h"
#include "tarnwick/weapons/WeaponSnapshot.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

enum class BombState : std::uint8_t {
    None = 0,
    Planting = 1,
    Switching = 2,    // being taken in hand
    TryToSwitch = 3,  // taken in hand in the next step
    Ready = 4,
};
ENUM_NAMES(BombState, None, Planting, Switching, TryToSwitch, Ready)

enum class DefuseKitState : std::uint8_t { None = 0, Defusing = 1 };
ENUM_NAMES(DefuseKitState, None, Defusing)

/// What others need to know about a tool that takes a while to use. `Time` is not sent, because the player's
/// whole snapshot has one.
template <class StateType>
struct ToolSnapshot : WeaponSnapshot {
    StateType State{};
    float Progress = 0;  // 0 at the start, 1 when done; may exceed 1

    void Serialize(Engine::MessageWriter& writer) const override {
        writer.WriteInt32(std::int32_t(State));
        writer.WriteFloat(Progress);
    }
    void Deserialize(Engine::MessageReader& reader) override {
        State = StateType(reader.ReadInt32());
        Progress = reader.ReadFloat();
    }
};
using BombSnapshot = ToolSnapshot<BombState>;
using DefuseKitSnapshot = ToolSnapshot<DefuseKitState>;

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
