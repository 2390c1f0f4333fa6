#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// Lasts until the bomb has exploded or been defused, or until no guard is left who could defuse it. All
/// raiders may be dead: their bomb can still win the round.
class BombPlantedState : public State::IGameState {
  public:
    /// After a defuse, the state lasts for `defusedWait` more seconds, until the announcement is over.
    explicit BombPlantedState(float defusedWait) : _defusedWait(defusedWait) {}

    uint8_t Id() const override { return State::StateIds::BombPlanted; }
    void Enter() override {}
    bool IsFinished() override;

  private:
    float _defusedWait;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
