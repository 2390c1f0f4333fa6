#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace Realtime {

/// Who asks for the processor: a connection, and the network that it comes from.
struct Guest {
    std::string network;
    std::uint64_t connection = 0;
};

/// Shares a processor among all who have work for it.
///
/// Whose network has had least time comes next, and inside of a network the connection that has had least. So
/// somebody who asks for little waits for a single turn, however many others ask for as much as they can.
/// What was not used is not saved up. The work of one connection keeps its order.
class Turns {
  public:
    using Work = std::function<void()>;
    using Time = std::chrono::nanoseconds;

    void Add(const Guest& guest, Work work);
    bool IsEmpty() const { return _order.IsEmpty(); }

    /// Does the next piece of work on this thread, and charges what it needs of the processor; time in which
    /// it only waits for others is free. Returns whose it was.
    Guest RunNext();

    // The same in parts, for several threads.
    std::pair<Guest, Work> Take();
    void Charge(const Guest& guest, Time cost);
    /// The processor time of this thread.
    static Time ThreadTime();

  private:
    /// Who waits, and how much everybody has had.
    template <class Key>
    class Order {
      public:
        bool IsEmpty() const { return _waiting.empty(); }
        void Add(const Key& key);
        void Remove(const Key& key) { _waiting.erase({_had.at(key), key}); }
        /// The one who has had least.
        Key First();
        void Charge(const Key& key, Time cost);

      private:
        std::map<Key, Time> _had;
        std::size_t _many = 100;
        std::set<std::pair<Time, Key>> _waiting;
        Time _present{};  // what somebody who comes anew is taken to have had
    };
    struct Network {
        Order<std::uint64_t> order;
        std::map<std::uint64_t, std::deque<Work>> work;
    };

    Order<std::string> _order;
    std::map<std::string, Network> _networks;  // those that have work
};

}  // namespace Realtime
