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
    /// The same while he fights, in a mode in which the dead soon live again.
    void TickInFight(GameController& match);
    /// He stays here.
    static void End();

  private:
    /// Of the others' way into the match. It begins when both sides have players and the master client goes
    /// on.
    enum class Step { None, HasCome, HasLoaded, CanBegin };

    /// In seconds: a friend may be on his way to him, and the rooms replace a master client who is lost.
    static constexpr float Patience = 10;
    /// Until a slow phone has loaded the match, and again until a new player has read what the sides are.
    static constexpr float PatienceWithNewcomer = 15;

    static Step FurthestOfOthers();
    /// Nothing takes him away now.
    static bool IsBusy(const GameController& match, bool isAlone);

    // Engine times.
    float _waitsSince = 0;   // since when he is alone, or has nobody to fight
    float _fightsSince = 0;  // when somebody was last there to fight against
    float _gotOnAt = 0;      // when the others last got further than before
    Step _furthest = Step::None;
    float _patience = Patience;
};

}  // namespace Vornhelm::Tarnwick::Game::State
