#pragma once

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
    /// Empty at first.
    void Show() override;

  private:
    Ref<RawImage> _levelImage, _levelSchemaImage;
    Ref<Label> _levelNameText, _gameModeText, _gameModeDescriptionText, _loadingText;
    Ref<Image> _progressBar;
};

}  // namespace Vornhelm::Tarnwick::Game
