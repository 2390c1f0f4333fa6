#pragma once

#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// Hears from `BombManager` what happens to the bomb. Planter and defuser are empty when they have left.
class BombEventsListener {
  public:
    virtual ~BombEventsListener() = default;

    // --- Only where the player himself does it; the first two come in each frame in which he tries ---

    virtual void OnPlantOutsideSite() = 0;
    virtual void OnPlanting() = 0;
    /// The room has let him begin.
    virtual void OnDefusing() = 0;

    // --- On all clients ---

    /// It goes off after that many seconds.
    virtual void OnBombPlanted(const RoomPlayer& planter, float detonationSeconds) = 0;
    virtual void OnBombBeep() = 0;
    virtual void OnBombExploded(const RoomPlayer& planter) = 0;
    virtual void OnBombDefused(const RoomPlayer& defuser, float secondsLeft) = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
