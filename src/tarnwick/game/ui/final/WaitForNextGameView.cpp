#include "tarnwick/game/ui/final/WaitForNextGameView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(WaitForNextGameView, _getBonusButton)

void WaitForNextGameView::SetTitle(const std::string& title) {}
void WaitForNextGameView::SetTimeLeft(double seconds) {}
void WaitForNextGameView::HideTimeLeft() {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
