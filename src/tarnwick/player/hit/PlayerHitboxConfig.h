#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/player/BipedMap.h"

namespace Engine {
class CapsuleCollider;
}

namespace Vornhelm::Tarnwick::Player::Hit {

/// The shapes by which players are hit: assets/Settings/PlayerHitboxConfig.
class PlayerHitboxConfig : public Asset {
    REFLECTED(PlayerHitboxConfig, Asset)

  public:
    enum class ShapeType { Box = 0, Capsule = 1, Mesh = 2 };  // nothing is made for Mesh

    /// In metres, in the frame of its bone.
    struct HitboxShape {
        RECORD(HitboxShape)
        BipedMap::Bone bone{};
        ShapeType shape = ShapeType::Box;
        Vector3 center;
        Vector3 size;       // of a box
        int direction = 1;  // of a capsule: along x, y or z
        float radius = 0;
        float height = 0;  // with both round ends

        void ApplyTo(CapsuleCollider& capsule) const;
    };

    std::vector<HitboxShape> hitboxes;
    /// A capsule around all of the player, in the frame of his object. A shot has to meet it before
    /// it looks for bones.
    HitboxShape trigger;
    int layer = 0;
};
ENUM_NAMES(PlayerHitboxConfig::ShapeType, Box, Capsule, Mesh)

}  // namespace Vornhelm::Tarnwick::Player::Hit
