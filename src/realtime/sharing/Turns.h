#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace Realtime {

/// A client that needs the processor: its connection, and the network that it comes from.
struct Guest {
    std::string network;
    std::uint64_t connection = 0;
};

/// Shares a processor among all clients that have work for it.
///
/// The network that has had the least time is next, and within it the connection that has had the least. So a
/// client that needs little seldom waits long, however much the others ask for. Unused time is not saved up.
/// The work of one connection is begun in order.
class Turns {
  public:
    using Work = std::function<void()>;
    using Time = std::chrono::nanoseconds;

    void Add(const Guest& guest, Work work);
    bool IsEmpty() const { return _order.IsEmpty(); }

    /// Does the next piece of work on this thread, and charges the processor time that it took. Time spent
    /// waiting is free. Returns whose work it was.
    Guest RunNext();

    // The parts of RunNext, for several threads.
    std::pair<Guest, Work> Take();
    void Charge(const Guest& guest, Time cost);
    /// Returns the processor time of this thread.
    static Time ThreadTime();

  private:
    /// Who is waiting, and how much time everybody has had.
    template <class Key>
    class Order {
      public:
        bool IsEmpty() const { return _waiting.empty(); }
        void Add(const Key& key);
        void Remove(const Key& key) { _waiting.erase({_timeUsed.at(key), key}); }
        /// Returns the one that has had the least time.
        Key First();
        void Charge(const Key& key, Time cost);

      private:
        std::map<Key, Time> _timeUsed;
        std::size_t _pruneSize = 100;
        std::set<std::pair<Time, Key>> _waiting;
        Time _newcomerTime{};  // what a newcomer is considered to have had
    };
    struct Network {
        Order<std::uint64_t> order;
        std::map<std::uint64_t, std::deque<Work>> work;
    };

    Order<std::string> _order;
    std::map<std::string, Network> _networks;  // only those that have work
};

}  // namespace Realtime
