#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace Servers {

/// Takes slow work off a service's thread. Those who ask take turns: who asks a thousand times holds up
/// nobody else.
class TurnQueue {
  public:
    explicit TurnQueue(int threadCount);
    /// Drops what has not begun.
    ~TurnQueue();
    TurnQueue(const TurnQueue&) = delete;

    void Add(const std::string& who, std::function<void()> work);

  private:
    void Run();

    std::mutex _mutex;
    std::condition_variable _wake;
    std::map<std::string, std::deque<std::function<void()>>> _waiting;
    std::string _latest;  // whose turn it was
    bool _isEnding = false;
    std::vector<std::thread> _threads;
};

}  // namespace Servers
