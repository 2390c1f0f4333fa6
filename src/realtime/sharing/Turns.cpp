#include "realtime/sharing/Turns.h"

#include <algorithm>
#include <ctime>

namespace Realtime {

using namespace std::chrono_literals;

template <class Key>
void Turns::Order<Key>::Add(const Key& key) {
    if (_timeUsed.size() >= _pruneSize) {
        // Forget those who would be treated like newcomers anyway.
        std::erase_if(_timeUsed, [this](const auto& entry) {
            return entry.second <= _newcomerTime && !_waiting.contains({entry.second, entry.first});
        });
        _pruneSize = std::max<std::size_t>(100, 2 * _timeUsed.size());
    }
    Time& had = _timeUsed[key];
    had = std::max(had, _newcomerTime);
    _waiting.emplace(had, key);
}

template <class Key>
Key Turns::Order<Key>::First() {
    const auto& [had, key] = *_waiting.begin();
    _newcomerTime = std::max(_newcomerTime, had);
    return key;
}

template <class Key>
void Turns::Order<Key>::Charge(const Key& key, Time cost) {
    Time& had = _timeUsed.try_emplace(key, _newcomerTime).first->second;
    const bool waits = _waiting.erase({had, key}) > 0;
    had += cost;
    if (waits) _waiting.emplace(had, key);
}

void Turns::Add(const Guest& guest, Work work) {
    Network& network = _networks[guest.network];
    std::deque<Work>& waiting = network.work[guest.connection];
    if (network.order.IsEmpty()) _order.Add(guest.network);
    if (waiting.empty()) network.order.Add(guest.connection);
    waiting.push_back(std::move(work));
}

std::pair<Guest, Turns::Work> Turns::Take() {
    const std::string name = _order.First();
    Network& network = _networks.at(name);
    const std::uint64_t connection = network.order.First();
    std::deque<Work>& waiting = network.work.at(connection);
    Work work = std::move(waiting.front());
    waiting.pop_front();
    if (waiting.empty()) {
        network.work.erase(connection);
        network.order.Remove(connection);
    }
    if (network.order.IsEmpty()) {
        _networks.erase(name);
        _order.Remove(name);
    }
    return {{name, connection}, std::move(work)};
}

void Turns::Charge(const Guest& guest, Time cost) {
    cost = std::max<Time>(cost, 1us);  // even work that costs nothing takes turns
    _order.Charge(guest.network, cost);
    const auto network = _networks.find(guest.network);
    if (network != _networks.end()) network->second.order.Charge(guest.connection, cost);
}

Guest Turns::RunNext() {
    auto [guest, work] = Take();
    const Time start = ThreadTime();
    work();
    Charge(guest, ThreadTime() - start);
    return guest;
}

Turns::Time Turns::ThreadTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + Time(time.tv_nsec);
}

}  // namespace Realtime
