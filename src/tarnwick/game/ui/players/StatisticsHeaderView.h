#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

/// The mode and the level, and a line that says what the match is waiting for.
class StatisticsHeaderView : public View {
    REFLECTED(StatisticsHeaderView, View)

  public:
    void SetDescription(const std::string& text) { _descriptionText->SetText(text); }
    void SetGameModeAndLevel(const std::string& modeName, const std::string& levelName) {
        _gameModeLevelText->SetText(modeName + " · " + levelName);
    }

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _descriptionText, _gameModeLevelText;
};

class StatisticsScoreView : public View {
    REFLECTED(StatisticsScoreView, View)

  public:
    void SetScore(int score) { _scoreText->SetText(Engine::ToText(score)); }
    /// Sets whether the score is highlighted.
    void SetActive(bool active) { _scoreText->SetColor(active ? _activeColor : _inactiveColor); }

  private:
    Ref<Label> _scoreText;
    Color _activeColor, _inactiveColor;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
