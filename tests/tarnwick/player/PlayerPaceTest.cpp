#include "tarnwick/player/sync/PlayerPace.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <limits>

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;

namespace {

constexpr double Interval = 1.0 / 15;  // between two snapshots

/// How often somebody who runs along x for a minute is not believed. The server gets each snapshot so many
/// seconds after it was sent; those that come from before the last one are dropped.
int CountDoubts(float speed, const std::function<double(double)>& delay) {
    PlayerPace pace;
    pace.Begin({}, delay(0));
    int doubts = 0;
    double last = 0;
    for (double time = 0; time < 60; time += Interval) {
        const double arrival = time + delay(time);
        if (arrival < last) continue;
        last = arrival;
        doubts += !pace.GoTo({speed * float(time), 0, 0}, arrival);
    }
    return doubts;
}

}  // namespace

TEST(PlayerPace, BelievesWhoRunsWhateverHisNetworkDoes) {
    const struct {
        const char* what;
        std::function<double(double)> delay;
    } networks[] = {
        {"a good one", [](double) { return 0.02; }},
        {"one that holds all up for three seconds, again and again",
         [](double time) { return std::max(0.15, 3 - std::fmod(time, 4)); }},
        {"one that is nearly lost each time",
         [](double time) { return std::max(0.15, 7.5 - std::fmod(time, 9)); }},
        {"one that becomes slower and faster", [](double time) { return 0.4 + 0.35 * std::sin(time); }},
    };
    for (const auto& [what, delay] : networks) EXPECT_EQ(CountDoubts(5, delay), 0) << what;
    EXPECT_GT(CountDoubts(15, networks[0].delay), 3);

    PlayerPace pace;
    pace.Begin({}, 100);
    EXPECT_TRUE(pace.GoTo({100, 0, 0}, 120)) << "he was away for long";
    EXPECT_FALSE(pace.GoTo({150, 0, 0}, 120.1));
    EXPECT_TRUE(pace.GoTo({150, 50, 1}, 120.2)) << "it was one jump; and he may fall as fast as he likes";
    EXPECT_FALSE(pace.GoTo({std::numeric_limits<float>::quiet_NaN(), 0, 0}, 120.3));
}
