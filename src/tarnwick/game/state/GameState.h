#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::State {

/// Base of the states with a time limit. The time is measured on the room's clock from the moment when the
/// master client announces the state, so it is up at the same moment for everybody. Overrides of
/// CreateStateProperties and CreateLeaveProperties add to the properties of the base.
class GameState : public IGameState {
  public:
    /// The duration is in seconds; at 0 the state is over at the first step.
    explicit GameState(double duration) : _duration(duration) {}

    Wait GetStepDelay() const override;
    Realtime::Table CreateStateProperties() override;
    bool IsFinished() override { return IsTimeOver(); }

    // --- In seconds ---

    static double StateTime();
    /// Never below 0.
    double RemainingTime() const;
    bool IsTimeOver() const { return _duration < StateTime(); }

  protected:
    double Duration() const { return _duration; }

  private:
    double _duration;
};

}  // namespace Vornhelm::Tarnwick::Game::State
