#include "tarnwick/player/sync/PlayerTrail.h"

#include <algorithm>
#include <cmath>

#include "realtime/Limits.h"

namespace Vornhelm::Tarnwick::Player {

static constexpr float FastestRun = 6;  // metres a second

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
    std::vector<Place> places;
    for (size_t i = 0; i < _marks.size(); i++) {
        const Mark& mark = _marks[i];
        const double end = i + 1 < _marks.size() ? _marks[i + 1].time : until;
        if (mark.time > until || end < from) continue;
        places.push_back({mark.place, FastestRun * float(std::max(end - mark.time, 0.0))});
    }
    return places;
}

PlayerTrail::Stay PlayerTrail::FindStay(const Vector3& place, float distance, double from,
                                        double until) const {
    constexpr float longestRun = FastestRun * Realtime::SilenceLimit / 1000;  // then he counts as away
    constexpr float sureSilence = 1;  // seconds; he will hardly have been elsewhere meanwhile
    Stay stay;
    for (const Place& seen : Between(from, until)) {
        const float away = Vector3(seen.middle.x - place.x, 0, seen.middle.z - place.z).Length() - distance;
        const float run = std::min(seen.reach, longestRun) - std::max(away, 0.0f);
        stay.possible += std::max(run, 0.0f) / FastestRun;
        if (away <= 0) stay.sure += std::min(seen.reach / FastestRun, sureSilence);
    }
    return stay;
}

}  // namespace Vornhelm::Tarnwick::Player
