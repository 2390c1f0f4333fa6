#include "realtime/sharing/TurnQueue.h"

#include "engine/runtime/Journal.h"

namespace Realtime {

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

void TurnQueue::Add(const Guest& guest, Turns::Work work) {
    const std::lock_guard lock(_mutex);
    _turns.Add(guest, std::move(work));
    _wake.notify_one();
}

void TurnQueue::Run() {
    std::unique_lock lock(_mutex);
    while (true) {
        _wake.wait(lock, [this] { return _isEnding || !_turns.IsEmpty(); });
        if (_isEnding) return;
        auto [guest, work] = _turns.Take();
        lock.unlock();
        const Turns::Time start = Turns::ThreadTime();
        Engine::Guard("work of a service", work);
        work = nullptr;
        const Turns::Time cost = Turns::ThreadTime() - start;
        lock.lock();
        _turns.Charge(guest, cost);
    }
}

}  // namespace Realtime
