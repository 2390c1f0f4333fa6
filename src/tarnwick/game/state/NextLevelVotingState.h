#pragma once

#include "tarnwick/game/state/MatchEndState.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {
class NextLevelVotingView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The vote for the next level, out of at most five. If several have the most votes, or if nobody has voted,
/// one of them is chosen at random.
class NextLevelVotingState : public MatchEndState {
  public:
    using MatchEndState::MatchEndState;

    uint8_t Id() const override { return StateIds::NextLevelVoting; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    /// Ends the vote at the same point in the room's sequence of events for everybody.
    void Tick() override;
    void Leave() override;

    Realtime::Table CreateStateProperties() override;
    Realtime::Table CreateLeaveProperties() override;

  private:
    void ShowVotes(const std::string& levelName) const;

    Ref<UI::Final::NextLevelVotingView> _votingView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
