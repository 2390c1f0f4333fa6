#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::State {

/// The end of a match that is not public; public ones lead to the next match instead. The state machine stops
/// here, so this state is only ever entered.
class StopState : public IGameState {
  public:
    uint8_t Id() const override { return StateIds::Stop; }
    void Enter() override {}

    void Tick() override { Refuse(); }
    Wait GetStepDelay() const override { Refuse(); }
    void Leave() override { Refuse(); }
    bool IsFinished() override { Refuse(); }
    Realtime::Table CreateLeaveProperties() override { Refuse(); }

  private:
    [[noreturn]] static void Refuse() { throw NotImplementedError("a match does not go on after its end"); }
};

}  // namespace Vornhelm::Tarnwick::Game::State
