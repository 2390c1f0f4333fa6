#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/TimedView.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// Tells the player for a moment that he has moved up.
class ArmsRaceLevelUpIndicator : public TimedView {
    REFLECTED(ArmsRaceLevelUpIndicator, TimedView)

  public:
    using TimedView::Show;
    /// Levels count from 0 on, so the last weapon's is one less than there are weapons.
    void Show(int level, int ladderLength);

  protected:
    void WhenCreated() override { Hide(); }

  private:
    Ref<Label> _currentLevelText, _maxLevelText;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
