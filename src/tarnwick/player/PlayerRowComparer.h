#pragma once

#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game {

/// The order of players in match lists. Positive when the first ranks higher: more points, or as many with
/// fewer deaths.
class PlayerRowComparer {
  public:
    virtual ~PlayerRowComparer() = default;
    virtual int Compare(const RoomPlayer& a, const RoomPlayer& b) const {
        const auto difference = [](int left, int right) { return (left > right) - (left < right); };
        const int byScore = difference(PlayerProps::GetScore(a), PlayerProps::GetScore(b));
        return byScore != 0 ? byScore : difference(PlayerProps::GetDeaths(b), PlayerProps::GetDeaths(a));
    }
};

}  // namespace Vornhelm::Tarnwick::Game
