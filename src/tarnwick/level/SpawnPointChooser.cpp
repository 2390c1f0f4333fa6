#include "tarnwick/level/SpawnPointChooser.h"

#include "tarnwick/core/RandomExtensions.h"

namespace Vornhelm::Tarnwick::Game {

SpawnPointChooser::SpawnPointChooser() {
    for (const Ref<SpawnZone>& zone : SceneObject::FindAllAnywhere<SpawnZone>()) {
        if (zone->Team() == Team::Tr) _trZones.push_back(zone);
        if (zone->Team() == Team::Ct) _ctZones.push_back(zone);
    }
    if (_trZones.empty() || _ctZones.empty()) {
        throw InvalidOperationError("the level needs a spawn zone for each team");
    }
}

SpawnPoint SpawnPointChooser::Choose(Team team) const {
    if (team == Team::None) throw ArgumentError("a player without a team cannot spawn");
    return RandomExtensions::RandomElement(team == Team::Ct ? _ctZones : _trZones)->CreateSpawnPoint();
}

}  // namespace Vornhelm::Tarnwick::Game
