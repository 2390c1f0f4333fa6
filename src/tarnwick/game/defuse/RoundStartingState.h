#pragma once

#include "tarnwick/game/state/GameState.h"
#include "tarnwick/game/state/StrandedPlayerWatch.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game {
class GameStateView;
class TeamGameStatsView;
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::Defuse {

class DefuseController;

/// Everybody respawns and buys, and nobody can walk or shoot. When the time is over, the state still waits
/// until both teams have a player, and then up to ten seconds for a raider to get the bomb.
class RoundStartingState : public State::GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return State::StateIds::RoundStarting; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    void Leave() override;

    /// Includes the round's number and start time, and who gets the bomb. Removes the bomb and the dropped
    /// weapons of the last round.
    Realtime::Table CreateStateProperties() override;
    bool IsFinished() override;

  private:
    /// Selects a random raider. Simulated ones are only selected if there is nobody else, because they act at
    /// random.
    static RoomPlayer ChooseBombCarrier();
    /// If the selected carrier is gone, all raiders request the bomb, and the first one gets it.
    void RequestBombIfMissing();

    Ref<DefuseController> _controller;
    Ref<TeamGameStatsView> _teamStats;
    Ref<GameStateView> _stateView;                    // shows why the round does not begin
    State::StrandedPlayerWatch _strandedPlayerWatch;  // all other players may have left
    bool _bombRequested = false;
    double _waitStartTime = 0;  // engine time when the bomb became the only thing missing
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
