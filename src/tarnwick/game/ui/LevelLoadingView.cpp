#include "tarnwick/game/ui/LevelLoadingView.h"

#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(LevelLoadingView, _levelImage, _levelSchemaImage, _levelNameText, _gameModeText,
       _gameModeDescriptionText, _loadingText, _progressBar)

void LevelLoadingView::SetLevel(const Level::LevelDefinition& level) {
    _levelNameText->SetText(level.GetDisplayName());
    _levelSchemaImage->SetTexture(level.GetSchema().GetTexture());
    _levelImage->SetTexture(level.GetFullScreenImage());
}
void LevelLoadingView::SetGameMode(const GameMode& mode) {
    _gameModeText->SetText(mode.GetLocalizedName());
    _gameModeDescriptionText->SetText(mode.GetLocalizedDescription());
}
void LevelLoadingView::SetText(const std::string& text) {
    _loadingText->SetText(text);
}
void LevelLoadingView::SetProgress(float progress) {
    _progressBar->SetFillAmount(progress);
}
void LevelLoadingView::Show() {
    View::Show();
    SetProgress(0);
}

}  // namespace Vornhelm::Tarnwick::Game
