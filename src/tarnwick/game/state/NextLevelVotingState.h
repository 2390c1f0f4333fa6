#pragma once

#include "tarnwick/game/state/MatchEndState.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {
class NextLevelVotingView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The players choose the next level, out of at most five. Of the levels with the most votes one is drawn;
/// without votes, one of all.
class NextLevelVotingState : public MatchEndState {
  public:
    using MatchEndState::MatchEndState;

    uint8_t Id() const override { return StateIds::NextLevelVoting; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    /// The vote ends for all at the same place in the order of the room.
    void Tick() override;
    void Leave() override;

    Realtime::Table CreateStateProperties() override;
    Realtime::Table CreateLeaveProperties() override;

  private:
    void ShowVotes(const std::string& levelName) const;

    Ref<UI::Final::NextLevelVotingView> _votingView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
