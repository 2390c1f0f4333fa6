#pragma once

#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// The player who starts the round with the bomb. Everything else about the bomb comes from `BombManager`.
class BombRoomProps {
  public:
    static constexpr const char* BombCarrierKey = "bomberId";

    /// Returns the player's actor number, or -1 if there is none.
    static int32_t GetBombCarrier(const Realtime::Room& room) {
        return room.properties->Get(BombCarrierKey, -1);
    }
    static void SetBombCarrier(Realtime::Table& changes, int32_t actorNumber) {
        changes.Set(BombCarrierKey, actorNumber);
    }
    /// Only needed outside of rounds: each round selects a new carrier.
    static void ClearBombCarrier() { RoomService::Client().SetRoomProperties({{BombCarrierKey, nullptr}}); }
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
