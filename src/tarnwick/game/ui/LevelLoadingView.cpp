#include "tarnwick/game/ui/LevelLoadingView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(LevelLoadingView)

void LevelLoadingView::SetLevel(const Level::LevelDefinition& level) {}
void LevelLoadingView::SetGameMode(const GameMode& mode) {}
void LevelLoadingView::SetText(const std::string& text) {}
void LevelLoadingView::SetProgress(float progress) {}
void LevelLoadingView::Show() {}

}  // namespace Vornhelm::Tarnwick::Game
