#pragma once

#include "engine/physics/Collider.h"
#include "tarnwick/player/hit/PlayerHitboxConfig.h"

namespace Vornhelm::Tarnwick::Player::Hit {

class PlayerHitController;

/// The shape of one bone that shots can hit. It is on the bone's object, with its collider.
class PlayerHitbox : public Component {
    REFLECTED(PlayerHitbox, Component)

  public:
    using HitboxShape = PlayerHitboxConfig::HitboxShape;

    void Initialize(const HitboxShape& shape, int layer);
    BipedMap::Bone Bone() const { return _shape.bone; }
    /// The player whom the bone belongs to.
    const Ref<PlayerHitController>& HitController() const { return _hitController; }
    void SetHitController(const Ref<PlayerHitController>& controller) { _hitController = controller; }
    /// In the world.
    Vector3 Center() const;
    /// The collider is disabled, except while this player's bones are tested.
    void EnableCollider();
    void DisableCollider();

  private:
    HitboxShape _shape;
    Ref<Collider> _collider;
    Ref<PlayerHitController> _hitController;
};

}  // namespace Vornhelm::Tarnwick::Player::Hit
