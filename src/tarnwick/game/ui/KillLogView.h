#pragma once

#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponParameters;
}

namespace Vornhelm::Tarnwick::Game {

/// Who killed whom in the last seconds.
class KillLogView : public View {
    REFLECTED(KillLogView, View)

  public:
    /// The assistant may be none. Penetrated: the shot came through a wall.
    void AddKill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
                 const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated);
};

}  // namespace Vornhelm::Tarnwick::Game
