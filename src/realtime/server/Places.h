#pragma once

#include <mutex>
#include <set>
#include <string>
#include <utility>

namespace Realtime {

/// Knows who has a place in which room. Thread-safe, and does not wait for the rooms.
class Places {
  public:
    /// A player's place, for as long as this object exists.
    class Seat {
      public:
        Seat(Places& places, const std::string& room, const std::string& userId) : _places(places) {
            const std::lock_guard lock(_places._mutex);
            _entry = _places._taken.emplace(room, userId);
        }
        ~Seat() {
            const std::lock_guard lock(_places._mutex);
            _places._taken.erase(_entry);
        }
        Seat(const Seat&) = delete;

      private:
        Places& _places;
        std::multiset<std::pair<std::string, std::string>>::iterator _entry;
    };

    /// Whether the user has a place in a room with this name, in any game version.
    bool Has(const std::string& room, const std::string& userId) const {
        const std::lock_guard lock(_mutex);
        return _taken.contains({room, userId});
    }

  private:
    mutable std::mutex _mutex;
    std::multiset<std::pair<std::string, std::string>> _taken;
};

}  // namespace Realtime
