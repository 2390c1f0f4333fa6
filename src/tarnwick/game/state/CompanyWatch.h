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
    /// Again and again while he waits for the match to begin.
    void Tick(GameController& match);
    /// The same while he fights, in a mode in which the dead soon live again. When the other side has left,
    /// he may have to take its place.
    void TickInFight(GameController& match);
    /// He stays here.
    static void End();

  private:
    /// In seconds: a friend may be on his way to him, or choose his side; and the rooms replace a master
    /// client who is lost.
    static constexpr float Patience = 10;

    /// Nothing takes him away now.
    static bool IsBusy(const GameController& match, bool isAlone);

    // Engine times.
    double _waitsSince = 0;   // since when he is alone, or has company, or has nobody to fight
    double _fightsSince = 0;  // when somebody was last there to fight against
    bool _isAlone = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
