#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::State {

/// Takes who waits alone to others who wait elsewhere, and so who waits for somebody who never takes part, or
/// fights against a side of such players.
class CompanyWatch {
  public:
    /// The player begins to wait.
    void Begin();
    /// Again and again while he waits.
    void Tick(GameController& match);
    /// The same while he fights, in a mode in which the dead soon live again.
    void TickInFight(GameController& match);
    /// He stays here.
    static void End();

  private:
    /// When he was last not alone or had something open, or began to wait; engine time.
    float _lastCompany = 0;
    /// Since when others play elsewhere, while nobody but him has chosen a side here, or his opponents are
    /// dead.
    float _missesSince = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::State
