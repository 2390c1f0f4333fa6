#pragma once

#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game {

/// A round that a team has won.
class WinTeam {
  public:
    /// The most valuable player may be null.
    WinTeam(Team winTeam, RoomPlayer mvpPlayer, uint8_t mvpCode)
        : _winTeam(winTeam), _mvpPlayer(std::move(mvpPlayer)), _mvpCode(mvpCode) {}

    Team GetWinTeam() const { return _winTeam; }
    const RoomPlayer& GetMvpPlayer() const { return _mvpPlayer; }
    /// The reason why this player is the most valuable one.
    uint8_t GetMvpCode() const { return _mvpCode; }

  private:
    Team _winTeam;
    RoomPlayer _mvpPlayer;
    uint8_t _mvpCode;
};

/// The best players of a match: one to three, best first.
class WinPlayers {
  public:
    explicit WinPlayers(RoomPlayers players) : _players(std::move(players)) {
        if (_players.empty() || !_players[0])
            throw ArgumentError("a match without a first place has no winners");
    }
    /// Ignores the third place if there is no second one.
    WinPlayers(RoomPlayer first, RoomPlayer second, RoomPlayer third) {
        if (!first) throw ArgumentNullError("a match without a first place has no winners");
        _players.push_back(std::move(first));
        if (second) _players.push_back(std::move(second));
        if (_players.size() == 2 && third) _players.push_back(std::move(third));
    }

    const RoomPlayers& Players() const { return _players; }
    const RoomPlayer& GetFirstPlace() const { return _players[0]; }
    RoomPlayer GetSecondPlace() const { return PlayerAt(1); }
    RoomPlayer GetThirdPlace() const { return PlayerAt(2); }
    bool HasThirdPlace() const { return bool(GetThirdPlace()); }

  private:
    RoomPlayer PlayerAt(size_t index) const { return index < _players.size() ? _players[index] : nullptr; }
    RoomPlayers _players;
};

/// The outcome of a match.
class FinalWinTeam {
  public:
    FinalWinTeam(bool isDraw, bool isGiveUp, Tarnwick::Game::Team team)
        : _isDraw(isDraw), _isGiveUp(isGiveUp), _team(team) {}
    static FinalWinTeam ForTeam(Tarnwick::Game::Team team) { return {false, false, team}; }
    static FinalWinTeam Draw() { return {true, false, Tarnwick::Game::Team::None}; }

    bool IsDraw() const { return _isDraw; }
    /// Whether one team gave up.
    bool IsGiveUp() const { return _isGiveUp; }
    /// None after a draw.
    Tarnwick::Game::Team Team() const { return _team; }

  private:
    bool _isDraw;
    bool _isGiveUp;
    Tarnwick::Game::Team _team;
};

}  // namespace Vornhelm::Tarnwick::Game
