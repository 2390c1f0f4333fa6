#pragma once

#include "tarnwick/game/MatchResults.h"
#include "tarnwick/game/state/GameState.h"

namespace Vornhelm::Tarnwick::Game {
class TeamGameStatsView;
namespace UI::Winners {
class WinnersView;
}
}  // namespace Vornhelm::Tarnwick::Game

namespace Vornhelm::Tarnwick::Game::Defuse {

class DefuseController;

/// Why somebody is the most valuable player of a round.
enum class MvpReason : uint8_t { None = 0, PlantingBomb = 1, DefusingBomb = 2, MostEliminations = 3 };

/// Kills of the round count first, then help, then who came later into the room.
struct RoundMvpComparer {
    /// −1, 0 or 1; 1 when x is the better one.
    static int Compare(const RoomPlayer& x, const RoomPlayer& y);
};

/// Shows who has won the round, and pays everybody.
class RoundEndingState : public State::GameState {
  public:
    using GameState::GameState;

    uint8_t Id() const override { return State::StateIds::RoundEnding; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    void Leave() override;

    /// The winners and their point, and the round that the others have lost.
    Realtime::Table CreateStateProperties() override;

    /// None for a side without players.
    static RoomPlayer GetBestPlayer(Team team);
    /// Empty without a player or a reason; OutOfRangeError for one that does not exist.
    static std::string GetMvpText(const RoomPlayer& player, MvpReason reason);

  private:
    WinTeam DecideRound() const;
    static void WriteWinTeam(Realtime::Table& properties, const WinTeam& result);

    Ref<DefuseController> _controller;
    Ref<TeamGameStatsView> _teamStats;
    Ref<UI::Winners::WinnersView> _winnersView;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
