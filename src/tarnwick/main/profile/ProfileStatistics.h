#pragma once

#include <memory>

#include "tarnwick/backend/client/models/StatsStore.h"

namespace Vornhelm::Tarnwick::Profile {

/// What has been counted about the local player. The counters stand in his profile at the service; the
/// backend's store, which all of these take, has some of its own.
class ProfileStatistics {
  public:
    using Store = std::shared_ptr<Brannic::StatsStore>;

    // --- The level, from the profile ---

    static int GetLevel(const Store& store);
    /// Gathered inside of that level.
    static int GetLevelExperience(const Store& store);

    // --- The level in the store ---

    static void SetLevel(const Store& store, int level);
    static void SetExperience(const Store& store, int experience);
};

}  // namespace Vornhelm::Tarnwick::Profile
