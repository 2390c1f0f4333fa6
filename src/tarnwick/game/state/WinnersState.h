#pragma once

#include "tarnwick/game/MatchResults.h"
#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game::UI::Winners {
class WinnersView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The first state of a decided match, in modes without rounds. With this state, the master client writes the
/// result into the room, including copies of all players, so that everybody sees the same results even if
/// players leave.
///
/// This class is for modes that a single player wins, and shows the best three players.
class WinnersState : public GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return StateIds::Winners; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Leave() override;
    Realtime::Table CreateStateProperties() override;

  protected:
    /// Returns the players, best first.
    RoomPlayers RankedPlayers() const;
    virtual void WriteResult(Realtime::Table& properties, const RoomPlayers& ranked);
    virtual void ShowResult(const Ref<UI::Winners::WinnersView>& view);

  private:
    Ref<GameController> _controller;
    Ref<UI::Winners::WinnersView> _winnersView;
};

/// The variant for modes in which the team with more points wins.
class TeamWinnersState : public WinnersState {
  public:
    /// `{0}` in the format stands for the name of the winning team's best player.
    TeamWinnersState(double duration, std::string format)
        : WinnersState(duration), _format(std::move(format)) {}

  protected:
    void WriteResult(Realtime::Table& properties, const RoomPlayers& ranked) override;
    void ShowResult(const Ref<UI::Winners::WinnersView>& view) override;

  private:
    std::string _format;
};

}  // namespace Vornhelm::Tarnwick::Game::State
