#pragma once

#include <vector>

#include "tarnwick/level/SpawnZone.h"

namespace Vornhelm::Tarnwick::Game {

/// Chooses where players spawn, from the zones that existed when it was created.
class SpawnPointChooser {
  public:
    /// Throws InvalidOperationError if a team has no zone.
    SpawnPointChooser();

    /// Returns a spawn point in one of the team's zones, which are equally likely, whatever their size.
    /// Throws ArgumentError for Team::None.
    SpawnPoint Choose(Team team) const;

  private:
    std::vector<Ref<SpawnZone>> _trZones;
    std::vector<Ref<SpawnZone>> _ctZones;
};

}  // namespace Vornhelm::Tarnwick::Game
