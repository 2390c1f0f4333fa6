#pragma once

#include <algorithm>
#include <chrono>
#include <string>

struct Result {
    double value = 0;
    std::string unit;
    /// The result of something simple that was measured in the same run, in the same unit: machines differ,
    /// but ratios hardly do.
    double yardstick = 0;
    /// The highest value that is allowed or, with a yardstick, the highest ratio; 0 if there is no limit.
    double limit = 0;
};

/// One measurement of `./bench`. It registers itself:
///
///     const Measure sorting("sort 1,000 numbers", [] {
///         return Result{.value = Microseconds([&] { Sort(numbers); }), .unit = "us"};
///     });
class Measure {
  public:
    Measure(std::string name, Result (*run)());
};

/// Returns the time of the fastest of several calls, because other processes may slow some of them down.
/// `cleanUp` runs after each call and is not measured.
template <class Work, class CleanUp = void (*)()>
double Microseconds(Work&& work, CleanUp&& cleanUp = [] {}) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(300);
    double least = 1e12;
    for (int round = 0; round < 5 || Clock::now() < end; round++) {
        const auto start = Clock::now();
        work();
        least = std::min(least, std::chrono::duration<double, std::micro>(Clock::now() - start).count());
        cleanUp();
    }
    return least;
}
template <class Work, class CleanUp = void (*)()>
double Milliseconds(Work&& work, CleanUp&& cleanUp = [] {}) {
    return Microseconds(work, cleanUp) / 1000;
}
