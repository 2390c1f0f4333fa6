#include "tarnwick/game/ui/GameStateView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(GameStateView)

void GameStateView::SetText(const std::string& text) {}

}  // namespace Vornhelm::Tarnwick::Game
