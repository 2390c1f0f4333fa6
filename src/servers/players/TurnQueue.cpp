#include "servers/players/TurnQueue.h"

#include "engine/runtime/Journal.h"

namespace Servers {

TurnQueue::TurnQueue(int threadCount) {
    while (threadCount-- > 0) _threads.emplace_back([this] { Run(); });
}

TurnQueue::~TurnQueue() {
    {
        const std::lock_guard lock(_mutex);
        _isEnding = true;
    }
    _wake.notify_all();
    for (std::thread& thread : _threads) thread.join();
}

void TurnQueue::Add(const std::string& who, std::function<void()> work) {
    const std::lock_guard lock(_mutex);
    _waiting[who].push_back(std::move(work));
    _wake.notify_one();
}

void TurnQueue::Run() {
    std::unique_lock lock(_mutex);
    while (true) {
        _wake.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
        if (_isEnding) return;
        auto next = _waiting.upper_bound(_latest);
        if (next == _waiting.end()) next = _waiting.begin();
        _latest = next->first;
        const auto work = std::move(next->second.front());
        next->second.pop_front();
        if (next->second.empty()) _waiting.erase(next);
        lock.unlock();
        Engine::Guard("work of a service", work);
        lock.lock();
    }
}

}  // namespace Servers
