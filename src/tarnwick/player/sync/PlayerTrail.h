#pragma once

#include <deque>
#include <vector>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// Where a player was in the last seconds, as far as this client knows. Others have seen him at the same
/// places, but each at a moment of his own.
class PlayerTrail {
  public:
    /// He was there, or so many metres away at most: he runs on while nothing is heard of him.
    struct Place {
        Vector3 middle;
        float reach = 0;
    };

    /// His life begins, at a moment of the server's time, in seconds.
    void Begin(const Vector3& place, double time);
    void Add(const Vector3& place, double time);
    /// All places between two moments. Some 15 s are kept.
    std::vector<Place> Between(double from, double until) const;

    /// How long somebody was near a place, in seconds.
    struct Stay {
        float possible = 0;  // he may have run there while nothing was heard of him
        float sure = 0;      // the others have seen the same
    };
    /// Within that distance, whatever the height, between two moments.
    Stay FindStay(const Vector3& place, float distance, double from, double until) const;

  private:
    struct Mark {
        Vector3 place;
        double time;
    };
    std::deque<Mark> _marks;  // by time
};

}  // namespace Vornhelm::Tarnwick::Player
