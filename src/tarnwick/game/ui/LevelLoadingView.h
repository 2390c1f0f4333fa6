#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Level {
class LevelDefinition;
}

namespace Vornhelm::Tarnwick::Game {

class GameMode;

/// The screen shown while a level is loading.
class LevelLoadingView : public View {
    REFLECTED(LevelLoadingView, View)

  public:
    void SetLevel(const Level::LevelDefinition& level);
    void SetGameMode(const GameMode& mode);
    /// Sets the text about the current step.
    void SetText(const std::string& text);
    /// From 0 to 1.
    void SetProgress(float progress);
    /// Sets what the cancel button does. The button only appears if loading takes more than a few seconds.
    void SetCancelAction(Engine::Action<> action) { _cancelAction = std::move(action); }
    /// Shows the screen with an empty progress bar.
    void Show() override;

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    Ref<RawImage> _levelImage, _levelSchemaImage;
    Ref<Label> _levelNameText, _gameModeText, _gameModeDescriptionText, _loadingText;
    Ref<Image> _progressBar;
    Ref<Button> _cancelButton;
    Engine::Action<> _cancelAction;
    double _shownSince = 0;  // engine time
};

}  // namespace Vornhelm::Tarnwick::Game
