#include "tarnwick/level/SpawnZone.h"

#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(SpawnZone, _team)

Vector3 SpawnZone::RandomPosition() const {
    Random& random = Random::Shared();
    const Vector3 min = Bounds().Min(), max = Bounds().Max();
    const float x = random.Float(min.x, max.x);
    const Vector3 top(x, max.y, random.Float(min.z, max.z));
    const auto ground = Physics::Raycast(top, Vector3::Down, 100, Layers::Of(GameLayers::Level));
    return ground ? ground->point + Vector3::Up * 0.03f : top;
}

SpawnPoint SpawnZone::CreateSpawnPoint() const {
    constexpr float freeSight = 8;  // metres
    const Vector3 position = RandomPosition();
    const Vector3 eyes = position + Vector3::Up * 1.6f;
    const Vector3 way(-position.x, 0, -position.z);
    const Quaternion middle = way.Length() > 0.1f ? Quaternion::LookRotation(way) : Quaternion::Identity;
    for (const float turn : {0, 15, -15, 30, -30, 45, -45, 60, -60}) {
        const Quaternion rotation = Quaternion::Euler(0, turn, 0) * middle;
        const Vector3 sight = rotation * Vector3::Forward;
        if (!Physics::Raycast(eyes, sight, freeSight, Layers::Of(GameLayers::ShotSurface))) {
            return {position, rotation};
        }
    }
    return {position, middle};
}

}  // namespace Vornhelm::Tarnwick::Game
