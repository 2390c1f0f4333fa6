#pragma once

#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// Who begins the round with the bomb. All else about it comes from `BombManager`.
class BombRoomProps {
  public:
    static constexpr const char* BombCarrierKey = "bomberId";

    /// His actor number; -1 before the first round.
    static int32_t GetBombCarrier(const Realtime::Room& room) {
        return room.properties->Get(BombCarrierKey, -1);
    }
    static void SetBombCarrier(Realtime::Table& changes, int32_t actorNumber) {
        changes.Set(BombCarrierKey, actorNumber);
    }
    /// Outside of rounds: each round draws another one.
    static void ClearBombCarrier() { RoomService::Client().SetRoomProperties({{BombCarrierKey, nullptr}}); }
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
