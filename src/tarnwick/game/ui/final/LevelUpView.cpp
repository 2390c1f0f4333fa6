#include "tarnwick/game/ui/final/LevelUpView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(LevelUpView)

void LevelUpView::Show(int earnedExperience) {}
void LevelUpView::ShowLevelUp(int level) {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
