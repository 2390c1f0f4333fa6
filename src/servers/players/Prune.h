#pragma once

#include <algorithm>
#include <cstddef>
#include <map>

#include "servers/store/Change.h"

namespace Servers {

/// Forgets the entries that are over, once there are `many`, and says how many the next ones are. They would
/// else grow with all accounts that have ever come.
template <class Entry, class Condition>
void Prune(std::map<AccountId, Entry>& entries, std::size_t& many, Condition isOver) {
    if (entries.size() < many) return;
    std::erase_if(entries, [&](const auto& entry) { return isOver(entry.second); });
    many = std::max<std::size_t>(1000, 2 * entries.size());
}

}  // namespace Servers
