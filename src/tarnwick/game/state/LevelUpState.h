#pragma once

#include "tarnwick/game/state/MatchEndState.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {
class LevelUpView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// Each player gets the experience of the match.
class LevelUpState : public MatchEndState {
  public:
    using MatchEndState::MatchEndState;

    uint8_t Id() const override { return StateIds::LevelUp; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    /// Makes room for the panel of the next state. Rewards take a moment to come: until then it stays.
    void Leave() override;

  private:
    Ref<GameController> _controller;
    Ref<UI::Final::LevelUpView> _levelUpView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
