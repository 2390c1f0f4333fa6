#include "tarnwick/game/ui/PauseMenuView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PauseMenuView)

void PauseMenuView::SetTitle(const std::string& title) {}
void PauseMenuView::AddItem(const std::string& text, const Action<>& clicked, Key key) {}

}  // namespace Vornhelm::Tarnwick::Game
