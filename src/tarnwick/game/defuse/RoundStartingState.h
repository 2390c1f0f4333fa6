#pragma once

#include "tarnwick/game/state/CompanyWatch.h"
#include "tarnwick/game/state/GameState.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game {
class GameStateView;
class TeamGameStatsView;
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::Defuse {

class DefuseController;

/// Everybody begins a new life and buys, and nobody can walk or shoot. It lasts until both sides have a
/// player and a raider has the bomb, or none takes it.
class RoundStartingState : public State::GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return State::StateIds::RoundStarting; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    void Leave() override;

    /// The round's number and time, and who gets the bomb. What is left of the last round is taken away.
    Realtime::Table CreateStateProperties() override;
    bool IsFinished() override;

  private:
    /// By lot. Simulated players only when there is nobody else: they never plant.
    static RoomPlayer DrawBombCarrier();
    /// Who was to get the bomb may be gone. Then all raiders ask for it, and the first one gets it.
    void RequestBombIfMissing();

    Ref<DefuseController> _controller;
    Ref<TeamGameStatsView> _teamStats;
    Ref<GameStateView> _stateView;  // says why the round does not begin
    State::CompanyWatch _company;   // the others may all have gone
    bool _bombRequested = false;
    double _waitsSince = 0;  // engine time; for the bomb alone
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
