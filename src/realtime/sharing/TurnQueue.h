#pragma once

#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

#include "realtime/sharing/Turns.h"

namespace Realtime {

/// Does slow work on threads of its own. Clients take turns, so one that makes a thousand requests does not
/// hold up the others.
class TurnQueue {
  public:
    explicit TurnQueue(int threadCount);
    /// Drops work that has not begun.
    ~TurnQueue();
    TurnQueue(const TurnQueue&) = delete;

    void Add(const Guest& guest, Turns::Work work);

  private:
    void Run();

    std::mutex _mutex;
    std::condition_variable _wake;
    Turns _turns;
    bool _isEnding = false;
    std::vector<std::thread> _threads;
};

}  // namespace Realtime
