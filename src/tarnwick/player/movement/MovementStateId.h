#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Player::Movement {

/// How a player moves. The numbers are sent in snapshots.
enum class MovementStateId : std::int32_t { Jump = 1, Walk = 2, Idle = 3, Crouch = 4 };
ENUM_NAMES(MovementStateId, Jump, Walk, Idle, Crouch)

}  // namespace Vornhelm::Tarnwick::Player::Movement
