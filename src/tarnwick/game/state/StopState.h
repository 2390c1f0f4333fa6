#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::State {

/// The end of a match that is not public; public ones lead to the next match instead. The state machine stops
/// here, so this state is only ever entered.
class StopState : public IGameState {
  public:
    uint8_t Id() const override { return StateIds::Stop; }
    void Enter() override {}

    void Tick() override { ThrowMatchOver(); }
    Wait GetStepDelay() const override { ThrowMatchOver(); }
    void Leave() override { ThrowMatchOver(); }
    bool IsFinished() override { ThrowMatchOver(); }
    Realtime::Table CreateLeaveProperties() override { ThrowMatchOver(); }

  private:
    [[noreturn]] static void ThrowMatchOver() {
        throw NotImplementedError("a match does not go on after its end");
    }
};

}  // namespace Vornhelm::Tarnwick::Game::State
