#pragma once

#include "tarnwick/game/state/IGameState.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// Until the bomb has gone off, is defused, or no guard is left who could do that. The raiders may all be
/// dead: their bomb still wins the round.
class BombPlantedState : public State::IGameState {
  public:
    /// After a defuse it lasts that many seconds longer, for its announcement.
    explicit BombPlantedState(float defusedWait) : _defusedWait(defusedWait) {}

    uint8_t Id() const override { return State::StateIds::BombPlanted; }
    void Enter() override {}
    bool IsFinished() override;

  private:
    float _defusedWait;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
