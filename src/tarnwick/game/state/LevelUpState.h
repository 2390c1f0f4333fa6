#pragma once

#include "tarnwick/game/state/MatchEndState.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {
class LevelUpView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The state in which each player receives the experience of the match.
class LevelUpState : public MatchEndState {
  public:
    using MatchEndState::MatchEndState;

    uint8_t Id() const override { return StateIds::LevelUp; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    /// Hides the panel, unless rewards come next: they take a moment to arrive, and until then it stays.
    void Leave() override;

  private:
    Ref<GameController> _controller;
    Ref<UI::Final::LevelUpView> _levelUpView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
