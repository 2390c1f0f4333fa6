#include <gtest/gtest.h>

#include <list>

#include "tarnwick/core/ChatTextFilter.h"
#include "tarnwick/core/RandomExtensions.h"

namespace Vornhelm::Tarnwick {
namespace {

TEST(ChatTextFilterTest, RemovesTagsButKeepsHearts) {
    const std::pair<const char*, const char*> cases[] = {
        {"a<b>c</b>d", "acd"},
        {"x>y", "xy"},
        {"a<b", "a"},
        {"I <3 you", "I <3 you"},
        {"1 < 2, <i>a", "1 < 2, a"},
        {"a<", "a<"},
    };
    for (const auto& [text, left] : cases) EXPECT_EQ(ChatTextFilter::StripTags(text), left);
}

TEST(RandomElementTest, EveryElementCanBeChosen) {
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
