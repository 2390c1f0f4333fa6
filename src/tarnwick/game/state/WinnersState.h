#pragma once

#include "tarnwick/game/MatchResults.h"
#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game::UI::Winners {
class WinnersView;
}

namespace Vornhelm::Tarnwick::Game::State {

/// The match is decided. Entering it, the master client writes the result into the room, with copies of all
/// players: what follows shows the same to everybody, whoever leaves.
///
/// Here everybody has played for himself, and the best three are shown.
class WinnersState : public GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return StateIds::Winners; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Leave() override;
    Realtime::Table CreateStateProperties() override;

  protected:
    /// The best first.
    RoomPlayers RankedPlayers() const;
    virtual void WriteResult(Realtime::Table& properties, const RoomPlayers& ranked);
    virtual void ShowResult(const Ref<UI::Winners::WinnersView>& view);

  private:
    Ref<GameController> _controller;
    Ref<UI::Winners::WinnersView> _winnersView;
};

/// Two teams have played: that with more points has won.
class TeamWinnersState : public WinnersState {
  public:
    /// {0} in the format is the name of the winners' best player.
    TeamWinnersState(double duration, std::string format)
        : WinnersState(duration), _format(std::move(format)) {}

  protected:
    void WriteResult(Realtime::Table& properties, const RoomPlayers& ranked) override;
    void ShowResult(const Ref<UI::Winners::WinnersView>& view) override;

  private:
    std::string _format;
};

}  // namespace Vornhelm::Tarnwick::Game::State
