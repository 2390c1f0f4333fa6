#include "tarnwick/level/BombSite.h"

#include "engine/physics/Physics.h"
#include "tarnwick/core/GameLayers.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombSite, _type)

Vector3 BombSite::ChooseViewpoint(const Vector3& bomb) const {
    const Vector3 min = Bounds().Min(), max = Bounds().Max(), top = bomb + Vector3::Up * 0.1f;
    for (const Vector3& corner : {max, {min.x, max.y, max.z}, {max.x, max.y, min.z}, {min.x, max.y, min.z}}) {
        if (!Physics::Linecast(top, corner, Layers::Of(GameLayers::Level))) return corner;
    }
    return max;
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
