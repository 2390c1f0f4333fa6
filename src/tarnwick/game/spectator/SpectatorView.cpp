#include "tarnwick/game/spectator/SpectatorView.h"

namespace Vornhelm::Tarnwick::Game::UI::Spectator {

FIELDS(SpectatorView)

void SpectatorView::ShowTarget(const RoomPlayer& player) {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Spectator
