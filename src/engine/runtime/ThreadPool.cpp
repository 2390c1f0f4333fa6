#include "engine/runtime/ThreadPool.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <system_error>
#include <thread>

#include "engine/runtime/Journal.h"
#include "engine/runtime/RealTimeWork.h"

namespace Engine {
namespace {

using namespace std::chrono_literals;

constexpr auto IdleLife = 5s;       // an idle worker ends after this time
constexpr auto GrowthDelay = 20ms;  // if no queued work starts for this long, a worker is added
constexpr size_t MaxWorkers = 512;  // far more than the game ever blocks at once

thread_local bool isWorker = false;

#ifdef __GLIBC__
/// The C library gives threads separate memory arenas, and memory freed in one is not reused by the others.
/// With all the threads of this pool and of a graphics driver, that would waste a hundred megabytes.
constexpr int MaxArenas = 4;
[[maybe_unused]] const bool hasFewArenas = mallopt(M_ARENA_MAX, MaxArenas) == 1;
#endif

class Pool {
  public:
    void Queue(std::function<void()> work) {
        std::lock_guard lock(_mutex);
        _queue.push_back({std::move(work), {}});
        if (_idle >= _queue.size()) {
            _queued.notify_one();
        } else if (_workers < std::max(2u, std::thread::hardware_concurrency())) {
            AddWorker();
        } else if (!_grows) {
            _grows = TryStart([this] { Grow(); });
        }
    }

  private:
    void AddWorker() {
        if (TryStart([this] { Work(); })) _workers++;
    }

    /// Returns false if the system provides no more threads; then the existing ones do the work.
    template <class Function>
    static bool TryStart(Function run) {
        try {
            std::thread(run).detach();
            return true;
        } catch (const std::system_error&) {
            return false;
        }
    }

    void Work() {
        isWorker = true;
        std::unique_lock lock(_mutex);
        while (true) {
            _idle++;
            const bool found = _queued.wait_for(lock, IdleLife, [this] { return !_queue.empty(); });
            _idle--;
            if (!found) break;
            std::optional work = std::move(_queue.front());
            _queue.pop_front();
            _taken++;
            lock.unlock();
            Guard("work on the thread pool", work->first);
            work.reset();
            lock.lock();
        }
        _workers--;
    }

    /// Adds workers while the queue is stuck. Ends when it is empty.
    void Grow() {
        std::unique_lock lock(_mutex);
        while (!_queue.empty()) {
            const size_t taken = _taken;
            lock.unlock();
            std::this_thread::sleep_for(GrowthDelay);
            lock.lock();
            if (_taken == taken && !_queue.empty() && _workers < MaxWorkers) AddWorker();
        }
        _grows = false;
    }

    std::mutex _mutex;
    std::condition_variable _queued;
    std::deque<std::pair<std::function<void()>, RealTimeWork>> _queue;
    size_t _idle = 0;
    size_t _workers = 0;
    size_t _taken = 0;
    bool _grows = false;
};

Pool& Shared() {
    static Pool* const pool = new Pool;  // its threads outlive the statics
    return *pool;
}

}  // namespace

void ThreadPool::Queue(std::function<void()> work) {
    Shared().Queue(std::move(work));
}
bool ThreadPool::IsWorker() {
    return isWorker;
}

}  // namespace Engine
