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

/// What players see while a level loads.
class LevelLoadingView : public View {
    REFLECTED(LevelLoadingView, View)

  public:
    void SetLevel(const Level::LevelDefinition& level);
    void SetGameMode(const GameMode& mode);
    /// What goes on at the moment.
    void SetText(const std::string& text);
    /// 0 to 1.
    void SetProgress(float progress);
    /// What the button does that leads out. It is there for whom this takes longer than some seconds.
    void SetCancelAction(Engine::Action<> action) { _cancelAction = std::move(action); }
    /// Empty at first.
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
