#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

class ArmsRaceController;

/// The race: it lasts until somebody has used the last weapon, however long that takes.
class ArmsRaceRunningState : public State::IGameState {
  public:
    uint8_t Id() const override { return State::StateIds::Running; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    bool IsFinished() override;
    bool MayEndMatch() override { return true; }

  private:
    Ref<ArmsRaceController> _controller;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
