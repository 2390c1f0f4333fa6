#include "realtime/sharing/Networks.h"

#include <arpa/inet.h>

#include <algorithm>

namespace Realtime {

std::string NetworkOf(const std::string& address) {
    in6_addr bytes{};
    if (inet_pton(AF_INET6, address.c_str(), &bytes) != 1) return address;
    if (IN6_IS_ADDR_V4MAPPED(&bytes)) return address.substr(address.rfind(':') + 1);
    std::fill(bytes.s6_addr + 8, bytes.s6_addr + 16, 0);
    char text[INET6_ADDRSTRLEN];
    return inet_ntop(AF_INET6, &bytes, text, sizeof(text));
}

std::optional<std::size_t> FindSurplus(const std::vector<Holder>& holders, const std::string& newcomer) {
    std::map<std::string, std::size_t> held;
    for (const Holder& holder : holders) held[holder.network] += holder.amount;
    const auto largest = std::ranges::max_element(held, {}, [](const auto& entry) { return entry.second; });
    if (largest == held.end() || largest->second <= held[newcomer] + 1) return std::nullopt;
    std::optional<std::size_t> surplus;
    for (std::size_t i = 0; i < holders.size(); ++i) {
        if (holders[i].network != largest->first) continue;
        if (!surplus || holders[i].priority <= holders[*surplus].priority) surplus = i;
    }
    // Siblings, a school, or the phones behind one address of their carrier are not an attack.
    const std::size_t fairShare = std::max<std::size_t>(10, holders.size() / 10);
    if (holders[*surplus].priority >= PriorityInMatch && largest->second <= fairShare) return std::nullopt;
    return surplus;
}

// --- NetworkRateLimits ---

Engine::RateLimit& NetworkRateLimits::Of(const std::string& network, std::uint64_t now) {
    if (_used.size() >= _pruneSize) {
        std::erase_if(_used, [now](auto& entry) { return entry.second.IsWhole(now); });
        _pruneSize = std::max<std::size_t>(100, 2 * _used.size());
    }
    return _used.try_emplace(network, _whole).first->second;
}

bool NetworkRateLimits::Take(const std::string& network, std::uint64_t now, double amount) {
    return Of(network, now).Take(now, amount);
}
void NetworkRateLimits::Drain(const std::string& network, std::uint64_t now, double amount) {
    Of(network, now).Drain(now, amount);
}
bool NetworkRateLimits::AreWhole(std::uint64_t now) const {
    return std::ranges::all_of(_used, [now](const auto& entry) { return entry.second.IsWhole(now); });
}

}  // namespace Realtime
