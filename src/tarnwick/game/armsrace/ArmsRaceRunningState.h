#pragma once

#include "tarnwick/game/state/IGameState.h"
#include "tarnwick/game/state/StrandedPlayerWatch.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

class ArmsRaceController;

/// The race itself. It lasts until somebody has finished the ladder, however long that takes.
class ArmsRaceRunningState : public State::IGameState {
  public:
    uint8_t Id() const override { return State::StateIds::Running; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Tick() override;
    void Leave() override { State::StrandedPlayerWatch::End(); }
    bool IsFinished() override;

  private:
    Ref<ArmsRaceController> _controller;
    State::StrandedPlayerWatch _strandedPlayerWatch;
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
