#pragma once

#include "tarnwick/game/state/StatisticsState.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// The end of the match: the side with more rounds has won. What follows shows the players as they are now,
/// whoever leaves.
class DefuseStatisticsState : public State::StatisticsState {
  public:
    using StatisticsState::StatisticsState;

    void Enter() override;
    Realtime::Table CreateStateProperties() override;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
