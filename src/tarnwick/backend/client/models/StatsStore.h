#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/client/core/BrannicClientException.h"

namespace Vornhelm::Brannic {

/// Thrown if there is no statistic of the given name and kind.
class StatsStoreException : public Engine::ErrorKind<StatsStoreException, BrannicClientException> {
    using ErrorKind::ErrorKind;
};

/// The local player's statistics: whole numbers, fractions, and averages that follow their latest samples.
///
/// Changes apply here immediately, and stay pending until the service has stored them on the server. Until
/// then, they survive a reload. Operations on one statistic throw StatsStoreException if there is none of
/// that name and kind. Can be called from any thread.
class StatsStore {
  public:
    explicit StatsStore(const Protobuf::PlayerStats& stats) { Load(stats); }

    std::int32_t StatCount() const;

    std::int32_t GetInt(const std::string& name) const;
    void SetInt(const std::string& name, std::int32_t value);
    void IncrementStat(const std::string& name);

    /// Returns a fraction or an average.
    float GetFloat(const std::string& name) const;
    void SetFloat(const std::string& name, float value);
    /// Moves the average towards the value. The longer the value lasted compared with the average's window,
    /// the more it counts.
    void UpdateAvgRateStat(const std::string& name, float value, double duration);

    // For the service.

    /// Replaces the values with those of the server, and applies pending changes again.
    void Load(const Protobuf::PlayerStats& stats);
    bool HasPendingChanges() const;
    std::vector<Protobuf::StatUpdate> GetPendingUpdates() const;
    /// Forgets the changes that have been stored, but none that were made since then.
    void ClearPendingUpdates(const std::vector<Protobuf::StatUpdate>& stored);

  private:
    enum class Kind { Int, Float, Avgrate };  // numbered like the protocol's
    struct Stat {
        Kind kind = Kind::Int;
        std::int32_t intValue = 0;
        float floatValue = 0;
        float window = 0;
        bool isPending = false;
    };

    Stat& Find(const std::string& name, std::initializer_list<Kind> kinds);
    const Stat& Find(const std::string& name, std::initializer_list<Kind> kinds) const {
        return const_cast<StatsStore*>(this)->Find(name, kinds);
    }

    mutable std::mutex _mutex;
    std::map<std::string, Stat> _stats;
};

}  // namespace Vornhelm::Brannic
