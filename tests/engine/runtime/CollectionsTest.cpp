#include <gtest/gtest.h>

#include <map>

#include "engine/math/Random.h"
#include "engine/runtime/OrderedMap.h"
#include "engine/runtime/OrderedSet.h"
#include "engine/runtime/Sort.h"

using namespace Engine;

TEST(OrderedMap, KeepsTheOrderInWhichKeysWereAdded) {
    OrderedMap<std::string, int> map{{"z", 1}, {"a", 2}, {"m", 3}};
    map.Set("a", 5);
    map.Set("b", 6);
    EXPECT_EQ(map.Keys(), (std::vector<std::string>{"z", "a", "m", "b"}));
    EXPECT_EQ(map.Values(), (std::vector<int>{1, 5, 3, 6}));
    EXPECT_TRUE(map.Remove("z"));
    map.Add("z", 7);
    EXPECT_EQ(map.Keys().back(), "z");
}

TEST(OrderedMap, RejectsMissingAndDuplicateKeys) {
    OrderedMap<std::string, int> map{{"a", 1}};
    EXPECT_THROW(map.At("b"), KeyNotFoundError);
    EXPECT_THROW(map.Add("a", 2), DuplicateKeyError);
    EXPECT_EQ(map.At("a"), 1);
    EXPECT_EQ(map.Find("b"), nullptr);
    EXPECT_FALSE(map.Remove("b"));
}

TEST(OrderedMap, MayChangeDuringAnIteration) {
    OrderedMap<int, int> map;
    for (int i = 0; i < 100; ++i) map.Add(i, i);
    int seen = 0;
    for (const auto& [key, value] : map) {
        ++seen;
        const int next = key + 1;
        map.Remove(key);
        map.Remove(next);
    }
    EXPECT_EQ(seen, 50);
    EXPECT_TRUE(map.IsEmpty());

    map.Add(0, 0);
    for (const auto& [key, value] : map) {
        if (key < 1000) map.Set(key + 1, 0);
    }
    EXPECT_EQ(map.Count(), 1001);
    for ([[maybe_unused]] const auto& entry : map) map.Clear();
    EXPECT_EQ(map.begin(), map.end());
}

TEST(OrderedMap, MatchesAPlainMapAfterRandomChanges) {
    Random random(5);
    OrderedMap<int, int> map;
    std::map<int, int> plain;
    for (int i = 0; i < 20000; ++i) {
        const int key = random.Int(0, i < 10000 ? 12 : 200);
        if (random.Int(0, 2) == 0) {
            ASSERT_EQ(map.Remove(key), plain.erase(key) == 1);
        } else {
            map.Set(key, i);
            plain[key] = i;
        }
        ASSERT_EQ(map.Count(), plain.size());
        const auto found = plain.find(key);
        ASSERT_EQ(map.Contains(key), found != plain.end());
    }
    const OrderedMap<int, int> copy = map;
    map.Clear();
    for (const auto& [key, value] : plain) EXPECT_EQ(copy.At(key), value);
}

TEST(OrderedSet, KeepsTheFirstPositionOfAValue) {
    OrderedSet<std::string> set{"b", "a", "b"};
    EXPECT_FALSE(set.Add("a"));
    EXPECT_EQ(set.Values(), (std::vector<std::string>{"b", "a"}));
    for (const std::string& value : set) set.Remove(std::string(value));
    EXPECT_TRUE(set.IsEmpty());
}

TEST(Sort, KeepsTheOrderOfEqualElements) {
    Random random(6);
    std::vector<std::pair<int, int>> list;
    for (int i = 0; i < 1000; ++i) list.emplace_back(random.Int(0, 20), i);
    SortBy(list, [](const auto& item) { return item.first; });
    for (std::size_t i = 1; i < list.size(); ++i) ASSERT_LT(list[i - 1], list[i]);
}

TEST(Sort, ToleratesComparersThatContradictThemselves) {
    for (int count = 0; count < 70; ++count) {
        std::vector<std::string> list;
        for (int i = 0; i < count; ++i) list.push_back(std::to_string(i));
        const std::vector<std::string> before = list;
        Sort(list, [](const auto&, const auto&) { return -1; });
        EXPECT_TRUE(std::is_permutation(list.begin(), list.end(), before.begin(), before.end()));
    }
    std::vector<std::string> list{"c", "b", "a"};
    EXPECT_THROW(Sort(list, [](const auto&, const auto&) -> int { throw Error("no"); }), Error);
    EXPECT_EQ(list, (std::vector<std::string>{"c", "b", "a"}));
}
