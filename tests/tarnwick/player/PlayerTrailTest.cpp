#include "tarnwick/player/sync/PlayerTrail.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <limits>
#include <optional>

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

constexpr float Speed = 5;  // along x, in metres a second

/// How far somebody at x is from all places of a trail, beyond what it says that he may have run.
float FindError(const std::vector<PlayerTrail::Place>& places, float x) {
    float error = std::numeric_limits<float>::infinity();
    for (const PlayerTrail::Place& place : places) {
        error = std::min(error, std::abs(x - place.middle.x) - place.reach);
    }
    return error;
}

/// What the server has got of him by that time, if each snapshot needs so long, or is lost.
PlayerTrail MakeTrail(double until, const std::function<std::optional<double>(double)>& delay) {
    PlayerTrail trail;
    trail.Begin({}, 0);
    for (double time = 0; time < until; time += 1.0 / 15) {
        const std::optional<double> late = delay(time);
        if (late && time + *late <= until) trail.Add({Speed * float(time), 0, 0}, time + *late);
    }
    return trail;
}

}  // namespace

// A hit counts up to a second after the shot.
TEST(PlayerTrail, LeadsToWhereAShotWasFiredWhateverTheNetworkDoes) {
    const struct {
        const char* what;
        std::function<std::optional<double>(double)> delay;
    } networks[] = {
        {"a good one", [](double) { return 0.02; }},
        {"a slow one that loses every seventh",
         [](double time) {
             return std::fmod(time * 15 + 0.5, 7) < 1 ? std::nullopt
                                                      : std::optional(0.2 + 0.1 * std::sin(5 * time));
         }},
        {"one that is gone for three seconds",
         [](double time) { return time > 10 && time < 13 ? std::nullopt : std::optional(0.1); }},
    };
    for (const auto& [what, delay] : networks) {
        for (const double hitDelay : {0.05, 1.0}) {
            for (double shot = 1; shot < 20; shot += 0.1) {
                const double hit = shot + hitDelay;
                const auto places = MakeTrail(hit, delay).Between(hit - 2, hit);
                EXPECT_LT(FindError(places, Speed * float(shot)), 3) << what << ", at " << shot;
            }
        }
    }
    EXPECT_GT(FindError(MakeTrail(30, networks[0].delay).Between(28, 30), 0), 100) << "where he began";
}
