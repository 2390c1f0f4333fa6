#include "tarnwick/player/sync/PlayerPace.h"

#include <algorithm>

#include "realtime/Limits.h"

namespace Vornhelm::Tarnwick::Player {
namespace {

constexpr float Speed = 5;       // of who runs, in metres a second
constexpr float FastestRun = 7;  // nobody comes near that
/// What he has run while a network that is not yet lost held up his words.
constexpr float MostAhead = Speed * Realtime::SilenceLimit / 1000;

}  // namespace

void PlayerPace::Begin(const Vector3& place, double time) {
    _place = place;
    _time = time;
    _left = MostAhead;
}

bool PlayerPace::GoTo(const Vector3& place, double time) {
    const float way = Vector3(place.x - _place.x, 0, place.z - _place.z).Length();
    const float most = _left + FastestRun * float(std::max(time - _time, 0.0));
    const bool isPossible = way <= most;  // nor is what is no number
    if (!isPossible) {
        Begin(place, time);
        return false;
    }
    _place = place;
    _time = time;
    _left = std::min(most - way, MostAhead);
    return true;
}

}  // namespace Vornhelm::Tarnwick::Player
