#pragma once

#include <algorithm>
#include <cstddef>
#include <numeric>
#include <utility>
#include <vector>

namespace Engine {

/// Returns a negative number, 0 or a positive number, as comparers do.
template <class T>
constexpr int Compare(const T& a, const T& b) {
    return a < b ? -1 : b < a ? 1 : 0;
}

/// Sorts by a comparer that returns values like Compare. Equal elements keep their order. If the comparer
/// contradicts itself, the result is some order of the same elements; if it throws, the list stays as it was.
template <class T, class Comparer>
void Sort(std::vector<T>& list, Comparer compare) {
    const std::size_t count = list.size();
    std::vector<std::size_t> order(count), merged(count);
    std::iota(order.begin(), order.end(), std::size_t{0});
    for (std::size_t width = 1; width < count; width *= 2) {
        for (std::size_t start = 0; start < count; start += 2 * width) {
            const std::size_t middle = std::min(start + width, count),
                              end = std::min(start + 2 * width, count);
            std::size_t left = start, right = middle;
            for (std::size_t i = start; i < end; ++i) {
                const bool takeRight =
                    left == middle || (right < end && compare(std::as_const(list[order[right]]),
                                                              std::as_const(list[order[left]])) < 0);
                merged[i] = order[takeRight ? right++ : left++];
            }
        }
        order.swap(merged);
    }
    std::vector<T> sorted;
    sorted.reserve(count);
    for (const std::size_t i : order) sorted.push_back(std::move(list[i]));
    list.swap(sorted);
}

/// Sorts in ascending order of a key: SortBy(players, [](const Player& p) { return p.score; }).
template <class T, class Key>
void SortBy(std::vector<T>& list, Key key) {
    Sort(list, [&](const T& a, const T& b) { return Compare(key(a), key(b)); });
}

}  // namespace Engine
