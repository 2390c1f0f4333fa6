#include "tarnwick/game/armsrace/ArmsRaceLevelUpIndicator.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

FIELDS(ArmsRaceLevelUpIndicator, _currentLevelText, _maxLevelText)

void ArmsRaceLevelUpIndicator::Show(int level, int ladderLength) {
    _currentLevelText->SetText(Engine::ToText(level));
    _maxLevelText->SetText(Engine::ToText(ladderLength - 1));
    Show();
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
