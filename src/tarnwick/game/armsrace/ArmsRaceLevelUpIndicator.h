#pragma once

#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

/// Tells the player for a moment that he has moved up.
class ArmsRaceLevelUpIndicator : public View {
    REFLECTED(ArmsRaceLevelUpIndicator, View)

  public:
    using View::Show;
    /// Levels count from 0 on, so the last weapon's is one less than there are weapons.
    void Show(int level, int ladderLength);

  protected:
    void WhenCreated() override { Hide(); }

  private:
    Routine HideAfterDelay();

    float _time = 2.5f;  // seconds for which it is shown
    Ref<Label> _currentLevelText, _maxLevelText;

    RoutineHandle _hiding;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
