#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/TimedView.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// Briefly shows the player that they have moved up.
class ArmsRaceLevelUpIndicator : public TimedView {
    REFLECTED(ArmsRaceLevelUpIndicator, TimedView)

  public:
    using TimedView::Show;
    /// Levels start at 0, so the last one is the number of weapons minus one.
    void Show(int level, int ladderLength);

  protected:
    void WhenCreated() override { Hide(); }

  private:
    Ref<Label> _currentLevelText, _maxLevelText;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
