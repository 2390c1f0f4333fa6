#pragma once

#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game {
class TeamGameStatsView;
}

namespace Vornhelm::Tarnwick::Game::Defuse {

class DefuseController;

/// Lasts until the bomb is planted, a team is dead, or the time is over.
class RoundRunningState : public State::GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return State::StateIds::RoundRunning; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;

    /// Adjusts the round's start time, so that waiting for players takes no time from buying or planting.
    Realtime::Table CreateStateProperties() override;
    bool IsFinished() override;

  private:
    Ref<DefuseController> _controller;
    Ref<TeamGameStatsView> _teamStats;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
