#pragma once

#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// Receives events about the bomb from `BombManager`. Planter and defuser may be null if they have left.
class BombEventsListener {
  public:
    virtual ~BombEventsListener() = default;

    // --- Only for the local player's own actions ---

    /// Called in each frame in which the player tries to plant.
    virtual void OnPlantOutsideSite() = 0;
    /// Called once, when the player begins to plant.
    virtual void OnPlanting() = 0;
    /// Called when the request to defuse has come back from the room.
    virtual void OnDefusing() = 0;

    // --- On all clients ---

    /// The bomb explodes after `detonationSeconds`.
    virtual void OnBombPlanted(const RoomPlayer& planter, float detonationSeconds) = 0;
    virtual void OnBombBeep() = 0;
    virtual void OnBombExploded(const RoomPlayer& planter) = 0;
    virtual void OnBombDefused(const RoomPlayer& defuser, float secondsLeft) = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
