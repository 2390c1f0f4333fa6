#include "servers/Limits.h"

#include <arpa/inet.h>

#include <algorithm>
#include <ctime>
#include <map>

namespace Servers {

using namespace std::chrono_literals;

std::uint64_t SteadyTime() {
    return std::uint64_t(Toll::Clock::now().time_since_epoch() / 1ms);
}

Toll::Clock::duration Toll::ThreadTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

void Toll::Charge(Clock::duration cost) {
    _paidAt = std::max(_paidAt, Clock::now() - 1s) + cost * _price;
}

std::string NetworkOf(const std::string& address) {
    in6_addr bytes{};
    if (inet_pton(AF_INET6, address.c_str(), &bytes) != 1) return address;
    if (IN6_IS_ADDR_V4MAPPED(&bytes)) return address.substr(address.rfind(':') + 1);
    std::fill(bytes.s6_addr + 8, bytes.s6_addr + 16, 0);
    char text[INET6_ADDRSTRLEN];
    return inet_ntop(AF_INET6, &bytes, text, sizeof(text));
}

std::optional<std::size_t> FindSurplus(const std::vector<std::string>& networks, const std::string& newcomer,
                                       int placesPerNetwork) {
    std::map<std::string, int> places;
    for (const std::string& network : networks) ++places[network];
    const auto largest = std::ranges::max_element(places, {}, [](const auto& entry) { return entry.second; });
    if (largest == places.end() || largest->second <= placesPerNetwork) return std::nullopt;
    if (places[newcomer] >= placesPerNetwork) return std::nullopt;
    for (std::size_t i = networks.size(); i-- > 0;) {
        if (networks[i] == largest->first) return i;
    }
    return std::nullopt;
}

}  // namespace Servers
