#pragma once

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Player {

/// How a player is seen on this client: through the player's own eyes, or from outside.
enum class ViewMode { None = 0, FPS = 1, TPS = 2 };
ENUM_NAMES(ViewMode, None, FPS, TPS)

}  // namespace Vornhelm::Tarnwick::Player
