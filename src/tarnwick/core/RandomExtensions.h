#pragma once

#include <optional>
#include <ranges>
#include <vector>

#include "engine/math/Random.h"

namespace Vornhelm::Tarnwick {

class RandomExtensions {
  public:
    /// Returns a random element of a list or another sequence, all with the same probability. Returns the
    /// type's default if there are none.
    template <std::ranges::input_range Items>
    static std::ranges::range_value_t<Items> RandomElement(const Items& items) {
        using Item = std::ranges::range_value_t<Items>;
        if constexpr (std::ranges::random_access_range<const Items>) {
            const auto count = int(std::ranges::size(items));
            return count == 0 ? Item{} : Item(items[size_t(Engine::Random::Shared().Int(0, count))]);
        } else {
            return RandomElement(std::vector<Item>(std::ranges::begin(items), std::ranges::end(items)));
        }
    }
};

}  // namespace Vornhelm::Tarnwick
