#pragma once

#include "engine/runtime/Enum.h"
#include "tarnwick/weapons/WeaponSnapshot.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

enum class BombState : std::uint8_t {
    None = 0,
    Planting = 1,
    Switching = 2,    // it is being taken in hand
    TryToSwitch = 3,  // it will be in the next step
    Ready = 4,
};
ENUM_NAMES(BombState, None, Planting, Switching, TryToSwitch, Ready)

enum class DefuseKitState : std::uint8_t { None = 0, Defusing = 1 };
ENUM_NAMES(DefuseKitState, None, Defusing)

/// What others must know of a tool whose use takes a while. Its time does not travel: that of the whole
/// snapshot holds.
template <class StateType>
struct ToolSnapshot : WeaponSnapshot {
    StateType State{};
    float Progress = 0;  // 0 to 1, and a little more until all have heard that it is done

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
