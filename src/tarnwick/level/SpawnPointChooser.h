#pragma once

#include <vector>

#include "tarnwick/level/SpawnZone.h"

namespace Vornhelm::Tarnwick::Game {

/// Says where players enter the level. It knows the zones that were there when it was made.
class SpawnPointChooser {
  public:
    /// InvalidOperationError when a team has no zone.
    SpawnPointChooser();

    /// In any zone of the team, whatever its size. ArgumentError without a team.
    SpawnPoint Choose(Team team) const;

  private:
    std::vector<Ref<SpawnZone>> _trZones;
    std::vector<Ref<SpawnZone>> _ctZones;
};

}  // namespace Vornhelm::Tarnwick::Game
