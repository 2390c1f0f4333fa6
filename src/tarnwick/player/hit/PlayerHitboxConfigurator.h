#pragma once

#include "engine/physics/CapsuleCollider.h"
#include "tarnwick/player/hit/PlayerHitboxConfig.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Makes colliders from the shapes by which players are hit, and shapes from colliders that somebody has
/// placed by hand on a character's bones. It stands in scenes for authors only.
class PlayerHitboxConfigurator : public Component {
    REFLECTED(PlayerHitboxConfigurator, Component)

  public:
    using HitboxShape = PlayerHitboxConfig::HitboxShape;

    /// Takes the place of the object's colliders. The new one is a trigger, and off.
    static Ref<Collider> Apply(const Ref<SceneObject>& object, const HitboxShape& shape, int layer);

    /// Adds the shape of that bone's collider to the configuration.
    void Capture(BipedMap::Bone bone);
    /// Puts all shapes of the configuration on the character, to be looked at.
    void ApplyAll();

  private:
    Ref<BipedMap> _bipedMap;
    AssetRef<PlayerHitboxConfig> _hitboxConfig;
    int _previewLayer = 0;
    Ref<CapsuleCollider> _previewTrigger;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
