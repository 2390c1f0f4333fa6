#include "tarnwick/player/sync/PlayerTrail.h"

#include <algorithm>
#include <cmath>

namespace Vornhelm::Tarnwick::Player {

void PlayerTrail::Begin(const Vector3& place, double time) {
    _marks.clear();
    _marks.push_back({place, time});
}

void PlayerTrail::Add(const Vector3& place, double time) {
    constexpr double interval = 0.25;  // seconds
    constexpr size_t mostMarks = 60;
    if (!_marks.empty() && std::abs(time - _marks.back().time) < interval) return;
    _marks.push_back({place, time});
    if (_marks.size() > mostMarks) _marks.pop_front();
}

std::vector<PlayerTrail::Place> PlayerTrail::Between(double from, double until) const {
    constexpr float fastestRun = 6;  // metres a second
    std::vector<Place> places;
    for (size_t i = 0; i < _marks.size(); i++) {
        const Mark& mark = _marks[i];
        const double end = i + 1 < _marks.size() ? _marks[i + 1].time : until;
        if (mark.time > until || end < from) continue;
        places.push_back({mark.place, fastestRun * float(std::max(end - mark.time, 0.0))});
    }
    return places;
}

}  // namespace Vornhelm::Tarnwick::Player
