#include "tarnwick/game/ui/LevelLoadingView.h"

#include "engine/scene/Clock.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/ui/BackKey.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(LevelLoadingView, _levelImage, _levelSchemaImage, _levelNameText, _gameModeText,
       _gameModeDescriptionText, _loadingText, _progressBar, _cancelButton)

void LevelLoadingView::WhenCreated() {
    _cancelButton->Clicked().Add([this] {
        if (_cancelAction) _cancelAction();
    });
}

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
    _shownSince = Clock::Time();
    _cancelButton->GetObject()->SetActive(false);
}

void LevelLoadingView::EachFrame() {
    constexpr float usualDuration = 3;  // seconds; most levels are loaded by then
    const bool isLate = Clock::Time() - _shownSince > usualDuration;
    _cancelButton->GetObject()->SetActive(isLate && _cancelAction);
    UI::BackKey::Press(_cancelButton);
}

}  // namespace Vornhelm::Tarnwick::Game
