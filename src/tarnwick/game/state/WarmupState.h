#pragma once

#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game {
class GameStateView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The warm-up while other players arrive. It ends early when both teams are full. Scores from the warm-up do
/// not count.
class WarmupState : public GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return StateIds::Warmup; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    bool IsFinished() override;
    void Leave() override;

  private:
    Ref<GameController> _controller;
    Ref<GameStateView> _stateView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
