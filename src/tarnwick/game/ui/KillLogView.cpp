#include "tarnwick/game/ui/KillLogView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(KillLogView)

void KillLogView::AddKill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
                          const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated) {}

}  // namespace Vornhelm::Tarnwick::Game
