#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game {
class GameStateView;
namespace UI {
class StatisticsView;
}
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::State {

/// The match begins when both teams have a player. Who waits alone is taken to others who wait elsewhere, and
/// so is who waits for somebody who never takes part.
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
    /// When the player was last not alone or had something open, or began to wait; engine time.
    float _lastCompany = 0;
    /// Since when others play elsewhere, while nobody but him has chosen a side here.
    float _missesSince = 0;
};

}  // namespace Vornhelm::Tarnwick::Game::State
