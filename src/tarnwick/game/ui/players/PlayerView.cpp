#include "tarnwick/game/ui/players/PlayerView.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(PlayerView)

void PlayerView::SetPlayer(const RoomPlayer& player) {}

}  // namespace Vornhelm::Tarnwick::Game::UI
