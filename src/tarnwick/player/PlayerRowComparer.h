#pragma once

#include "engine/runtime/Sort.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game {

/// The order of players in match lists. Compare returns a positive number if the first player ranks higher:
/// by more points, or by fewer deaths at equal points.
class PlayerRowComparer {
  public:
    virtual ~PlayerRowComparer() = default;
    virtual int Compare(const RoomPlayer& a, const RoomPlayer& b) const {
        const int byScore = Engine::Compare(PlayerProps::GetScore(a), PlayerProps::GetScore(b));
        return byScore != 0 ? byScore : Engine::Compare(PlayerProps::GetDeaths(b), PlayerProps::GetDeaths(a));
    }

    /// Returns the players, the best first; equal ones keep their order.
    RoomPlayers SortByRank(RoomPlayers players) const {
        Sort(players, [this](const RoomPlayer& a, const RoomPlayer& b) { return Compare(b, a); });
        return players;
    }
};

}  // namespace Vornhelm::Tarnwick::Game
