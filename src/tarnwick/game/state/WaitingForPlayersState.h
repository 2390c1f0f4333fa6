#pragma once

#include "tarnwick/game/state/IGameState.h"
#include "tarnwick/game/state/StrandedPlayerWatch.h"

namespace Vornhelm::Tarnwick::Game {
class GameStateView;
namespace UI {
class StatisticsView;
}
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::State {

/// The wait until both teams have a player.
class WaitingForPlayersState : public IGameState {
  public:
    uint8_t Id() const override { return StateIds::WaitingForPlayers; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    Wait GetStepDelay() const override { return Wait::Seconds(0.5f); }
    void Leave() override;
    bool IsFinished() override;

  private:
    Ref<GameController> _controller;
    Ref<GameStateView> _stateView;
    Ref<UI::StatisticsView> _statisticsView;
    StrandedPlayerWatch _strandedPlayerWatch;
};

}  // namespace Vornhelm::Tarnwick::Game::State
