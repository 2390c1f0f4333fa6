#pragma once

#include <mutex>
#include <set>
#include <string>
#include <utility>

namespace Realtime {

/// Who has a place in which room, and who is to have none. Any thread may ask, and waits for nobody who
/// plays.
class Places {
  public:
    /// Somebody's place, for as long as this object lives.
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

    /// In a room of this name, of whatever game version.
    bool Has(const std::string& room, const std::string& userId) const {
        const std::lock_guard lock(_mutex);
        return _taken.contains({room, userId});
    }

    /// A player, by user id or name, whom the master client of his room may throw out.
    void Refuse(const std::string& player) {
        const std::lock_guard lock(_mutex);
        _refused.insert(player);
    }
    bool IsRefused(const std::string& player) const {
        const std::lock_guard lock(_mutex);
        return _refused.contains(player);
    }

  private:
    mutable std::mutex _mutex;
    std::multiset<std::pair<std::string, std::string>> _taken;
    std::set<std::string> _refused;
};

}  // namespace Realtime
