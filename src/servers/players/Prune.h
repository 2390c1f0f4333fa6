#pragma once

#include <algorithm>
#include <cstddef>
#include <map>

#include "servers/store/Change.h"

namespace Servers {

/// Once there are `pruneSize` entries, removes those that are no longer needed and sets the next `pruneSize`.
/// Otherwise, an entry would be kept for every account that has ever connected.
template <class Entry, class Condition>
void Prune(std::map<AccountId, Entry>& entries, std::size_t& pruneSize, Condition isOver) {
    if (entries.size() < pruneSize) return;
    std::erase_if(entries, [&](const auto& entry) { return isOver(entry.second); });
    pruneSize = std::max<std::size_t>(1000, 2 * entries.size());
}

}  // namespace Servers
