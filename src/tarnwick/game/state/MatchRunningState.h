#pragma once

#include "tarnwick/game/state/GameState.h"
#include "tarnwick/game/state/StrandedPlayerWatch.h"

namespace Vornhelm::Tarnwick::Game {
class PersonalGameStatsView;
class TeamGameStatsView;
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::State {

/// A match without rounds, until its time is up. Modes that end differently have a state of their own.
class MatchRunningState : public GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return StateIds::Running; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    void Leave() override;

  private:
    Ref<GameController> _controller;
    Ref<PersonalGameStatsView> _personalStats;
    Ref<TeamGameStatsView> _teamStats;
    StrandedPlayerWatch _strandedPlayerWatch;
};

}  // namespace Vornhelm::Tarnwick::Game::State
