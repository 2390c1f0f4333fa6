#pragma once

#include "realtime/Player.h"

namespace Vornhelm::Tarnwick {

/// A player of the room; null for nobody. The reference stays the same while the player is in the room, so it
/// can be compared and used as a key.
using RoomPlayer = Realtime::PlayerRef;
using RoomPlayers = std::vector<RoomPlayer>;

}  // namespace Vornhelm::Tarnwick
