#include <gtest/gtest.h>

#include <list>

#include "tarnwick/core/RandomExtensions.h"

namespace Vornhelm::Tarnwick {
namespace {

TEST(RandomElementTest, EveryElementCanCome) {
    Engine::Random::Shared() = Engine::Random(3);
    const std::vector<std::string> words{"a", "b", "c"};
    const std::list<int> numbers{1, 2, 4};
    std::string seen;
    int sum = 0;
    for (int i = 0; i < 50; i++) {
        const std::string word = RandomExtensions::RandomElement(words);
        if (seen.find(word) == std::string::npos) seen += word;
        sum |= RandomExtensions::RandomElement(numbers);
    }
    EXPECT_EQ(seen.size(), 3u);
    EXPECT_EQ(sum, 7);
    EXPECT_EQ(RandomExtensions::RandomElement(std::vector<int>()), 0);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
