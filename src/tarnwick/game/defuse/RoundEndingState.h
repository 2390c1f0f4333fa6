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

/// Why a player is the most valuable one of a round.
enum class MvpReason : uint8_t { None = 0, PlantingBomb = 1, DefusingBomb = 2, MostEliminations = 3 };

/// Compares the kills in the round, then the assists. Of equals, the player who joined the room later is
/// better.
struct RoundMvpComparer {
    /// Returns −1, 0 or 1; 1 if x is better.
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

    /// Includes the winners and their point, and the loss of the other team.
    Realtime::Table CreateStateProperties() override;

    /// Returns null if nobody in the team has played this round.
    static RoomPlayer GetBestPlayer(Team team);
    /// Returns an empty text if there is no player or no reason. Throws OutOfRangeError for an unknown
    /// reason.
    static std::string GetMvpText(const RoomPlayer& player, MvpReason reason);

  private:
    WinTeam DecideRound() const;
    static void WriteWinTeam(Realtime::Table& properties, const WinTeam& result);

    Ref<DefuseController> _controller;
    Ref<TeamGameStatsView> _teamStats;
    Ref<UI::Winners::WinnersView> _winnersView;
};

}  // namespace Vornhelm::Tarnwick::Game::Defuse
