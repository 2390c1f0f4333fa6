#include "realtime/sharing/Gate.h"

#include <arpa/inet.h>
#include <linux/filter.h>
#include <sys/socket.h>

#include <algorithm>
#include <vector>

namespace Realtime {

namespace {

constexpr double OpeningRate = 50;  // per second
constexpr auto Pause = std::chrono::seconds(1);
/// Many systems give a socket 20 KB for its filters, and remove the old filter only when the new one is in
/// place. If the new one did not fit, the old one would stay and keep blocking networks whose second is over.
constexpr size_t MaxClosedNetworks = 250;

sock_filter Do(int code, int value) {
    return {std::uint16_t(code), 0, 0, std::uint32_t(value)};
}
/// Skips this many of the following steps, unless the value matches.
sock_filter SkipUnless(int value, int steps) {
    return {BPF_JMP | BPF_JEQ | BPF_K, 0, std::uint8_t(steps), std::uint32_t(value)};
}

}  // namespace

Gate::Gate(int socket, Kind kind, int maxAtOnce)
    : _socket(socket), _kind(kind), _openings(OpeningRate, maxAtOnce), _thread([this] { Run(); }) {}

Gate::~Gate() {
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _wake.notify_all();
    _thread.join();
}

bool Gate::Admits(const std::string& network) {
    const std::lock_guard lock(_mutex);
    const bool isAdmitted = _openings.Take(network, Engine::SteadyTime());
    if (!isAdmitted) Refuse(network);
    return isAdmitted;
}

void Gate::Refuse(const std::string& network) {
    in_addr address{};
    if (inet_pton(AF_INET, network.c_str(), &address) != 1) return;
    if (_refusals.Take(network, Engine::SteadyTime()) || _closed.size() >= MaxClosedNetworks) return;
    // Connections that were already in the queue don't extend the block.
    if (!_closed.try_emplace(ntohl(address.s_addr), Clock::now() + Pause).second) return;
    Apply();
    _wake.notify_all();
}

void Gate::Run() {
    std::unique_lock lock(_mutex);
    while (!_isEnding) {
        if (_closed.empty()) {
            _wake.wait(lock);
            continue;
        }
        const auto next =
            std::ranges::min_element(_closed, {}, [](const auto& entry) { return entry.second; });
        _wake.wait_until(lock, Clock::time_point(next->second));
        const auto isOver = [now = Clock::now()](const auto& entry) { return entry.second <= now; };
        if (std::erase_if(_closed, isOver) > 0) Apply();
    }
}

void Gate::Apply() const {
    if (_closed.empty()) {
        const int none = 0;
        setsockopt(_socket, SOL_SOCKET, SO_DETACH_FILTER, &none, sizeof(none));
        return;
    }
    constexpr int take = 0x7FFFFFFF, drop = 0;
    std::vector<sock_filter> steps;
    const auto takeUnless = [&](int value) {
        steps.push_back({BPF_JMP | BPF_JEQ | BPF_K, 1, 0, std::uint32_t(value)});
        steps.push_back(Do(BPF_RET | BPF_K, take));
    };
    if (_kind == Kind::Stream) {
        constexpr int flags = 13, begin = 0x02, confirm = 0x10;
        steps = {Do(BPF_LD | BPF_B | BPF_ABS, flags), Do(BPF_ALU | BPF_AND | BPF_K, begin | confirm)};
        takeUnless(begin);
    } else {
        // The datagram starts with the number of its connection; the highest one means that there is none.
        constexpr int header = 8, none = 0xFFF;
        steps = {Do(BPF_LD | BPF_H | BPF_ABS, header), Do(BPF_ALU | BPF_AND | BPF_K, none)};
        takeUnless(none);
    }
    steps.push_back(Do(BPF_LD | BPF_B | BPF_ABS, SKF_NET_OFF));
    steps.push_back(Do(BPF_ALU | BPF_RSH | BPF_K, 4));
    takeUnless(4);  // the IP version
    constexpr int sender = 12;
    steps.push_back(Do(BPF_LD | BPF_W | BPF_ABS, SKF_NET_OFF + sender));
    for (const auto& [address, until] : _closed) {
        steps.push_back(SkipUnless(int(address), 1));
        steps.push_back(Do(BPF_RET | BPF_K, drop));
    }
    steps.push_back(Do(BPF_RET | BPF_K, take));
    const sock_fprog program{std::uint16_t(steps.size()), steps.data()};
    setsockopt(_socket, SOL_SOCKET, SO_ATTACH_FILTER, &program, sizeof(program));
}

}  // namespace Realtime
