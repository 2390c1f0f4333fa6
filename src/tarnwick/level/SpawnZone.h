#pragma once

#include "tarnwick/level/BaseZone.h"
#include "tarnwick/level/Team.h"

namespace Vornhelm::Tarnwick::Game {

/// Where a player enters the level.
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

/// Players of one team enter the level on the ground below this box.
class SpawnZone : public BaseZone {
    REFLECTED(SpawnZone, BaseZone)

  public:
    Game::Team Team() const { return _team; }
    void SetTeam(Game::Team team) { _team = team; }

    /// Somewhere on the ground, or on the box where there is none within 100 metres.
    Vector3 RandomPosition() const;
    /// Players look toward the middle of the level, which is the scene's, or past a wall that stands there.
    SpawnPoint CreateSpawnPoint() const;

  private:
    Game::Team _team = Game::Team::None;
};

}  // namespace Vornhelm::Tarnwick::Game
