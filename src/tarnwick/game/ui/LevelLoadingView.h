#pragma once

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
};

}  // namespace Vornhelm::Tarnwick::Game
