#pragma once

#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game {
class GameView;
namespace UI {
class StatisticsView;
namespace Chat {
class ChatMessagesView;
}
namespace Final {
class FinalView;
}
}  // namespace UI
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::State {

/// Base of the states that share the final screen, to which each adds its panel. Except for the scoreboard,
/// the views of the match stay hidden until the match is left.
class MatchEndState : public GameState {
  public:
    using GameState::GameState;

    /// Overrides call these first.
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;

  protected:
    const Ref<UI::Final::FinalView>& FinalView() const { return _finalView; }
    /// The players' chat, beside the results.
    const Ref<UI::Chat::ChatMessagesView>& ChatView() const { return _chatView; }

  private:
    Ref<Game::GameView> _gameView;
    Ref<UI::Final::FinalView> _finalView;
    Ref<UI::StatisticsView> _statisticsView;
    Ref<UI::Chat::ChatMessagesView> _chatView;
};

}  // namespace Vornhelm::Tarnwick::Game::State
