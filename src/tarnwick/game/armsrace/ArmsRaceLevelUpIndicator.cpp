#include "tarnwick/game/armsrace/ArmsRaceLevelUpIndicator.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

FIELDS(ArmsRaceLevelUpIndicator, _time, _currentLevelText, _maxLevelText)

void ArmsRaceLevelUpIndicator::Show(int level, int ladderLength) {
    _currentLevelText->SetText(Engine::ToText(level));
    _maxLevelText->SetText(Engine::ToText(ladderLength - 1));
    Show();
    _hiding.Stop();
    _hiding = StartRoutine(HideAfterDelay());
}

Routine ArmsRaceLevelUpIndicator::HideAfterDelay() {
    co_yield Wait::Seconds(_time);
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
