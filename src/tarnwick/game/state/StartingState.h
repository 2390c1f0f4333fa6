#pragma once

#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game {
class GameStateView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The countdown before the match. Players can look around, but neither walk nor shoot.
class StartingState : public GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return StateIds::Starting; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    void Leave() override;

  private:
    Ref<GameStateView> _stateView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
