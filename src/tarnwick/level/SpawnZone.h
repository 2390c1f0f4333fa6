#pragma once

#include "tarnwick/level/BaseZone.h"
#include "tarnwick/level/Team.h"

namespace Vornhelm::Tarnwick::Game {

/// Where a player spawns, and the direction in which they look.
class SpawnPoint {
  public:
    SpawnPoint(const Vector3& position, const Quaternion& rotation)
        : _position(position), _rotation(rotation) {}

    const Vector3& Position() const { return _position; }
    const Quaternion& Rotation() const { return _rotation; }

  private:
    Vector3 _position;
    Quaternion _rotation;
};

/// Players of one team spawn on the ground in or below this box.
class SpawnZone : public BaseZone {
    REFLECTED(SpawnZone, BaseZone)

  public:
    Game::Team Team() const { return _team; }
    void SetTeam(Game::Team team) { _team = team; }

    /// Returns a point just above the ground, or on top of the box if there is no ground within 100 metres.
    Vector3 RandomPosition() const;
    /// Returns a spawn point from which players look towards the middle of the level, which is the scene's
    /// origin. If a wall is in the way, the direction is turned by up to 60 degrees.
    SpawnPoint CreateSpawnPoint() const;

  private:
    Game::Team _team = Game::Team::None;
};

}  // namespace Vornhelm::Tarnwick::Game
