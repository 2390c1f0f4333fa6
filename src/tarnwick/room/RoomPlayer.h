#pragma once

#include "realtime/Player.h"

namespace Vornhelm::Tarnwick {

/// A player of the room, as all of the game names him; empty for nobody. The same for as long as he is in the
/// room, so it can be compared and be a key.
using RoomPlayer = Realtime::PlayerRef;
using RoomPlayers = std::vector<RoomPlayer>;

}  // namespace Vornhelm::Tarnwick
