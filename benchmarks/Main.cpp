#include <cstdio>
#include <exception>
#include <vector>

#include "Measure.h"

namespace {

struct Entry {
    std::string name;
    Result (*run)();
};

std::vector<Entry>& Entries() {
    static std::vector<Entry> entries;
    return entries;
}

/// Returns false if the result exceeds its limit.
bool Print(const std::string& name, const Result& result) {
    std::printf("%-46s %10.3f %-5s", name.c_str(), result.value, result.unit.c_str());
    double judged = result.value;
    if (result.yardstick > 0) {
        judged = result.value / result.yardstick;
        std::printf(" yardstick %.3f, ratio %.2f", result.yardstick, judged);
    }
    const bool isWithinLimit = result.limit <= 0 || judged <= result.limit;
    if (result.limit > 0) std::printf(" (at most %g%s)", result.limit, isWithinLimit ? "" : ": TOO SLOW");
    std::printf("\n");
    std::fflush(stdout);
    return isWithinLimit;
}

}  // namespace

Measure::Measure(std::string name, Result (*run)()) {
    Entries().push_back({std::move(name), run});
}

int main(int count, char** arguments) {
    const std::string wanted = count > 1 ? arguments[1] : "";
    int failures = 0;
    bool isFound = false;
    for (const Entry& entry : Entries()) {
        if (entry.name.find(wanted) == std::string::npos) continue;
        isFound = true;
        try {
            if (!Print(entry.name, entry.run())) failures++;
        } catch (const std::exception& error) {
            std::printf("%s failed: %s\n", entry.name.c_str(), error.what());
            failures++;
        }
    }
    if (!isFound) std::printf("no benchmark matches '%s'\n", wanted.c_str());
    return failures > 0 || !isFound;
}
