#include "servers/Limits.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

#include "servers/players/TurnQueue.h"

namespace Servers {
namespace {

using namespace std::chrono_literals;
using Networks = std::vector<std::string>;

}  // namespace

TEST(Limits, AnAddressStandsForItsNetwork) {
    EXPECT_EQ(NetworkOf("192.0.2.7"), "192.0.2.7");
    EXPECT_EQ(NetworkOf("::ffff:192.0.2.7"), "192.0.2.7");
    EXPECT_EQ(NetworkOf("2001:db8:1:2:3:4:5:6"), NetworkOf("2001:db8:1:2::99"));
    EXPECT_NE(NetworkOf("2001:db8:1:2::99"), NetworkOf("2001:db8:1:3::99"));
}

TEST(Limits, WhoHasTooManyPlacesGivesTheNewestToOthers) {
    const Networks taken{"large", "small", "large", "large", "small"};
    EXPECT_EQ(FindSurplus(taken, "new", 2), 3u);
    EXPECT_EQ(FindSurplus(taken, "small", 2), std::nullopt);
    EXPECT_EQ(FindSurplus(taken, "large", 2), std::nullopt);
    EXPECT_EQ(FindSurplus(taken, "new", 3), std::nullopt) << "all have what is theirs";
}

TEST(Limits, WhoCostsMuchWaitsForAsLongAsOthersShouldHaveHad) {
    Toll toll(20);
    const auto start = Toll::Clock::now();
    toll.Charge(50ms);
    EXPECT_LE(toll.PaidAt(), Toll::Clock::now()) << "a second's worth is free";
    toll.Charge(10ms);
    EXPECT_GT(toll.PaidAt(), start + 190ms);
    toll.ChargeFor([] { std::this_thread::sleep_for(20ms); });
    EXPECT_LT(toll.PaidAt(), Toll::Clock::now() + 300ms) << "who waits costs nothing";
}

TEST(TurnQueue, WhoAsksAThousandTimesHoldsUpNobodyElse) {
    std::promise<void> start;
    const std::shared_future<void> started = start.get_future().share();
    std::atomic<int> done = 0;
    std::promise<int> place;
    TurnQueue queue(1);
    for (int i = 0; i < 1000; ++i) {
        queue.Add("greedy", [&] {
            started.wait();
            ++done;
        });
    }
    queue.Add("modest", [&] { place.set_value(done); });
    start.set_value();
    EXPECT_LE(place.get_future().get(), 2);
}

}  // namespace Servers
