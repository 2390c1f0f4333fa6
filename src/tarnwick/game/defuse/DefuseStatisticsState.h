#pragma once

#include "tarnwick/game/state/StatisticsState.h"

namespace Vornhelm::Tarnwick::Game::Defuse {

/// The end of the match: the team that has won more rounds wins. The results use copies of all players, so
/// that those who leave are still shown.
class DefuseStatisticsState : public State::StatisticsState {
  public:
    using StatisticsState::StatisticsState;

    void Enter() override;
    Realtime::Table CreateStateProperties() override;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
