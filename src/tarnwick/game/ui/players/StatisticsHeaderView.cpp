#include "tarnwick/game/ui/players/StatisticsHeaderView.h"

namespace Vornhelm::Tarnwick::Game::UI::Statistics {

FIELDS(StatisticsHeaderView, _descriptionText, _gameModeLevelText)
FIELDS(StatisticsScoreView, _scoreText, _activeColor, _inactiveColor)

void StatisticsHeaderView::WhenCreated() {
    _descriptionText->SetText("");
    _gameModeLevelText->SetText("");
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Statistics
