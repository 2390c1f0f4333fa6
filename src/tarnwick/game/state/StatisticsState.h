#pragma once

#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game::UI {
class StatisticsView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The final scoreboard.
class StatisticsState : public GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return StateIds::Statistics; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;

  protected:
    const Ref<GameController>& Controller() const { return _controller; }

  private:
    Ref<GameController> _controller;
    Ref<UI::StatisticsView> _statisticsView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
