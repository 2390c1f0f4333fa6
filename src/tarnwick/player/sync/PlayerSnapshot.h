#pragma once

#include "tarnwick/player/aim/AimSnapshot.h"
#include "tarnwick/player/animation/AnimationSnapshot.h"
#include "tarnwick/player/movement/MovementSnapshot.h"
#include "tarnwick/player/sync/WeaponrySnapshot.h"

namespace Vornhelm::Tarnwick::Player {

/// The state that a player sends to the others 15 times a second: the time, then the parts in this order. No
/// part is ever null. The records of received snapshots are reused for later ones, so copy what you want to
/// keep.
struct PlayerSnapshot : TimedSnapshot {
    std::shared_ptr<Movement::MovementSnapshot> Movement = std::make_shared<Movement::MovementSnapshot>();
    std::shared_ptr<Animation::AnimationSnapshot> Animation =
        std::make_shared<Animation::AnimationSnapshot>();
    std::shared_ptr<Aim::AimSnapshot> Aim = std::make_shared<Aim::AimSnapshot>();
    std::shared_ptr<WeaponrySnapshot> Weaponry = std::make_shared<WeaponrySnapshot>();

    void Serialize(MessageWriter& writer) const override;
    void Deserialize(MessageReader& reader) override;
};

}  // namespace Vornhelm::Tarnwick::Player
