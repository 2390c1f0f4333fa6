#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Game {
class GameController;
}

namespace Vornhelm::Tarnwick::Game::State {

/// Watches over a player who waits in vain: alone, for others who never choose a team, or for opponents who
/// never fight. If others are waiting or playing in a different room, it takes the player there.
class StrandedPlayerWatch {
  public:
    /// Resets the waiting time.
    void Begin();
    /// Called repeatedly while the player waits for the match or a round to begin.
    void Tick(GameController& match);
    /// Called repeatedly during the fight, in modes with quick respawns. If the other team has left, the
    /// player may have to change over to it.
    void TickInFight(GameController& match);
    /// Stops looking for others elsewhere. Called when the wait is over.
    static void End();

  private:
    /// Seconds. Enough for a friend to arrive or to choose a team, and for the room service to replace a lost
    /// master client.
    static constexpr float WaitLimit = 10;

    /// Whether the player must not be taken away now.
    static bool MustStay(const GameController& match, bool isAlone);

    // Engine times.
    double _waitStartTime = 0;     // start of the current wait
    double _lastOpponentTime = 0;  // when there last was an opponent to fight
    bool _isAlone = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
