#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <future>

#include "realtime/sharing/Networks.h"
#include "realtime/sharing/TurnQueue.h"
#include "realtime/sharing/ViolationLog.h"

namespace Realtime {
namespace {

using namespace std::chrono_literals;

}  // namespace

TEST(Networks, AddressesMapToTheirNetwork) {
    EXPECT_EQ(NetworkOf("192.0.2.7"), "192.0.2.7");
    EXPECT_EQ(NetworkOf("::ffff:192.0.2.7"), "192.0.2.7");
    EXPECT_EQ(NetworkOf("2001:db8:1:2:3:4:5:6"), NetworkOf("2001:db8:1:2::99"));
    EXPECT_NE(NetworkOf("2001:db8:1:2::99"), NetworkOf("2001:db8:1:3::99"));
}

TEST(Networks, TheNetworkThatHoldsTheMostGivesSomeBack) {
    const std::vector<Holder> taken{{"large"}, {"small"}, {"large"}, {"large", 1}, {"small"}};
    EXPECT_EQ(FindSurplus(taken, "new"), 2u) << "not the newest of those with the lowest priority";
    EXPECT_EQ(FindSurplus(taken, "small"), std::nullopt) << "a network now holds more than the one that gave";
    EXPECT_EQ(FindSurplus(taken, "large"), std::nullopt);
    EXPECT_EQ(FindSurplus({{"a"}, {"b"}}, "new"), std::nullopt) << "somebody lost their only place";
    EXPECT_EQ(FindSurplus({{"a", 0, 10}, {"b"}, {"b"}, {"b"}}, "new"), 0u) << "the amount was ignored";
}

TEST(Networks, OnlyNetworksThatHoldTooMuchLoseAMatchForANewcomer) {
    std::vector<Holder> playing(10, {"home", PriorityInMatch});
    EXPECT_EQ(FindSurplus(playing, "new"), std::nullopt);
    playing.push_back({"home", PriorityInMatch});
    EXPECT_EQ(FindSurplus(playing, "new"), 10u) << "one network can take everything";
}

TEST(Networks, EachNetworkHasItsOwnPace) {
    NetworkRateLimits paces(1, 3);
    int taken = 0;
    for (int i = 0; i < 1000; ++i) {
        taken += paces.Take("busy", 1000);
        EXPECT_TRUE(paces.Take("guest " + std::to_string(i), 1000));
    }
    EXPECT_EQ(taken, 3) << "the limit was lost among many networks";
    EXPECT_TRUE(paces.Take("busy", 2000));
    EXPECT_FALSE(paces.Take("busy", 2000));
}

TEST(ViolationLog, RepeatedViolationsDoNotFillTheDisk) {
    testing::internal::CaptureStderr();
    for (int i = 0; i < 10'000; ++i) LogViolation("a client has sent nonsense");
    const std::string written = testing::internal::GetCapturedStderr();
    EXPECT_NE(written, "");
    EXPECT_LT(std::ranges::count(written, '\n'), 200);
}

// Three networks demand as much as they can get, one of them with a hundred connections.
TEST(Turns, TimeIsSharedByNetworkAndThenByConnection) {
    Turns turns;
    std::map<std::string, Turns::Time> had;
    const auto fill = [&](const std::string& network, std::uint64_t connections) {
        for (std::uint64_t i = 0; i < connections; ++i) {
            for (int k = 0; k < 300; ++k) turns.Add({network, i}, [] {});
        }
    };
    fill("one", 1), fill("hundred", 100), fill("two", 2);
    const auto serve = [&] {
        const Guest guest = turns.Take().first;
        const auto cost = guest.network == "one" ? 10ms : 1ms;  // this network's work takes longer
        turns.Charge(guest, cost);
        had[guest.network] += cost;
        return guest;
    };
    for (int i = 0; i < 400; ++i) serve();
    EXPECT_NEAR(double(had["one"] / 1ms), double(had["hundred"] / 1ms), 11);
    EXPECT_NEAR(double(had["two"] / 1ms), double(had["hundred"] / 1ms), 11);

    turns.Add({"modest"}, [] {});
    EXPECT_EQ(serve().network, "modest");
    turns.Add({"hundred", 1000}, [] {});
    std::set<std::uint64_t> served;
    for (Guest guest; guest.connection != 1000;) {
        guest = serve();
        if (guest.network == "hundred") {
            EXPECT_TRUE(served.insert(guest.connection).second)
                << "a connection had two turns before the new one";
        }
    }
}

TEST(Turns, TheWorkOfOneConnectionStaysInOrder) {
    Turns turns;
    std::string order;
    for (const char letter : std::string("abc")) turns.Add({"a", 1}, [&order, letter] { order += letter; });
    while (!turns.IsEmpty()) turns.RunNext();
    EXPECT_EQ(order, "abc");
}

TEST(TurnQueue, AThousandRequestsOfOneClientDoNotDelayOthers) {
    std::promise<void> start;
    const std::shared_future<void> started = start.get_future().share();
    std::atomic<int> done = 0;
    std::promise<int> place;
    TurnQueue queue(1);
    for (int i = 0; i < 1000; ++i) {
        queue.Add({"greedy"}, [&] {
            started.wait();
            ++done;
        });
    }
    queue.Add({"modest"}, [&] { place.set_value(done); });
    start.set_value();
    EXPECT_LE(place.get_future().get(), 2);
}

}  // namespace Realtime
