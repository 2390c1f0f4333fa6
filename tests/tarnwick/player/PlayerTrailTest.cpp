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

/// How long the snapshot of a moment needs; none for one that is lost.
using Delay = std::function<std::optional<double>(double)>;

const struct {
    const char* what;
    Delay delay;
} networks[] = {
    {"a good one", [](double) { return 0.02; }},
    {"a slow one that loses every seventh",
     [](double time) {
         return std::fmod(time * 15 + 0.5, 7) < 1 ? std::nullopt
                                                  : std::optional(0.2 + 0.1 * std::sin(5 * time));
     }},
    {"one that is gone for three seconds",
     [](double time) { return time > 10 && time < 13 ? std::nullopt : std::optional(0.1); }},
    {"one that holds everything up for three seconds",
     [](double time) { return time > 10 && time < 13 ? 13.1 - time : 0.1; }},
};

/// What the server has got of him by that time. He runs, for so many seconds up to each moment.
PlayerTrail MakeTrail(
    double until, const Delay& delay,
    const std::function<double(double)>& run = [](double time) { return time; }) {
    PlayerTrail trail;
    trail.Begin({}, 0);
    for (double time = 0; time < until; time += 1.0 / 15) {
        const std::optional<double> late = delay(time);
        if (late && time + *late <= until) trail.Add({Speed * float(run(time)), 0, 0}, time + *late);
    }
    return trail;
}

}  // namespace

// A hit counts up to a second after the shot.
TEST(PlayerTrail, LeadsToWhereAShotWasFiredWhateverTheNetworkDoes) {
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

// As who plants the bomb does, and then runs on while his call is still on its way.
TEST(PlayerTrail, TellsWhoHasStayed) {
    constexpr double stay = 3.2, run = 8;  // seconds
    constexpr float distance = 3;
    for (const auto& [what, delay] : networks) {
        for (const double callDelay : {0.1, 1.0}) {
            for (double arrival = run; arrival < 15; arrival += 0.1) {
                const double call = arrival + stay + callDelay;
                const Vector3 place{Speed * float(arrival), 0, 0};
                const auto trail = MakeTrail(call, delay, [=](double time) {
                    return std::min(time, arrival) + std::max(time - arrival - stay, 0.0);
                });
                EXPECT_GT(trail.FindStay(place, distance, call - 13, call).possible, 0.9 * stay)
                    << what << ", at " << arrival;
            }
        }
    }
    for (const double callDelay : {0.1, 1.0}) {
        const double call = run + callDelay;
        const Vector3 place{Speed * float(run), 0, 0};
        const auto passed = MakeTrail(call, networks[0].delay).FindStay(place, distance, 0, call);
        EXPECT_GT(passed.possible, 0);
        EXPECT_LT(passed.possible, 0.6 * stay) << "he ran past it";
        const auto stayed = MakeTrail(call + stay, networks[0].delay, [=](double time) {
                                return std::min(time, run);
                            }).FindStay(place, distance, 0, call + stay);
        EXPECT_GT(stayed.sure, 0.95 * stay);
        EXPECT_LE(stayed.sure, stayed.possible);
    }
}
