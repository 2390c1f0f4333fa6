#pragma once

#include "engine/physics/CapsuleCollider.h"
#include "tarnwick/player/hit/PlayerHitboxConfig.h"

namespace Vornhelm::Tarnwick::Player::Hit {

/// Creates colliders from the shapes of a PlayerHitboxConfig, and shapes from colliders that were placed by
/// hand on a character's bones. Matches only use `Apply`; the component is for authors' scenes.
class PlayerHitboxConfigurator : public Component {
    REFLECTED(PlayerHitboxConfigurator, Component)

  public:
    using HitboxShape = PlayerHitboxConfig::HitboxShape;

    /// Replaces the object's colliders. The new one is a disabled trigger.
    static Ref<Collider> Apply(const Ref<SceneObject>& object, const HitboxShape& shape, int layer);

    /// Adds the shape of that bone's collider to the configuration.
    void Capture(BipedMap::Bone bone);
    /// Puts all shapes of the configuration on the character, as enabled colliders.
    void ApplyAll();

  private:
    Ref<BipedMap> _bipedMap;
    AssetRef<PlayerHitboxConfig> _hitboxConfig;
    int _previewLayer = 0;
    Ref<CapsuleCollider> _previewTrigger;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
