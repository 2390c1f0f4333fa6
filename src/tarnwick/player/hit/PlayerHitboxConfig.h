#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/player/BipedMap.h"

namespace Engine {
class CapsuleCollider;
}

namespace Vornhelm::Tarnwick::Player::Hit {

/// The shapes of players that shots can hit: assets/Settings/PlayerHitboxConfig.
class PlayerHitboxConfig : public Asset {
    REFLECTED(PlayerHitboxConfig, Asset)

  public:
    enum class ShapeType { Box = 0, Capsule = 1, Mesh = 2 };  // Mesh is not supported

    /// In metres, in the frame of its bone.
    struct HitboxShape {
        RECORD(HitboxShape)
        BipedMap::Bone bone{};
        ShapeType shape = ShapeType::Box;
        Vector3 center;
        Vector3 size;       // of a box
        int direction = 1;  // of a capsule: along x, y or z
        float radius = 0;
        float height = 0;  // including both round ends

        void ApplyTo(CapsuleCollider& capsule) const;
    };

    std::vector<HitboxShape> hitboxes;
    /// A capsule around the whole player, in the frame of the player's object. Only shots that hit it test
    /// the bones.
    HitboxShape trigger;
    int layer = 0;
};
ENUM_NAMES(PlayerHitboxConfig::ShapeType, Box, Capsule, Mesh)

}  // namespace Vornhelm::Tarnwick::Player::Hit
