#pragma once

#include <memory>

#include "engine/math/Bounds.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/scene/Transform.h"

namespace Engine {

class ColliderShape;
struct ColliderState;

/// Base of the shapes that casts meet and that bodies bump into. The shape moves and scales with its object.
///
/// With a `RigidBody` on the same object it is part of that body, otherwise it stands still for others.
/// A trigger stops nobody; it only gives notice of what is in it (see PhysicsListeners.h).
class Collider : public Component {
    REFLECTED(Collider, Component)

  public:
    ~Collider() override;

    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool isTrigger);
    /// Without one: the defaults of PhysicsMaterial.
    const AssetRef<PhysicsMaterial>& Material() const { return _material; }
    void SetMaterial(AssetRef<PhysicsMaterial> material);

    /// The box around it in the world, also while it is switched off.
    Bounds WorldBounds() const;

  protected:
    Collider();

    /// The shape as its fields say.
    virtual std::unique_ptr<ColliderShape> MakeShape() const = 0;
    /// A field of the shape was written.
    void MarkChanged();

    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    friend struct ColliderState;
    friend struct BodyState;
    friend class BodyWorld;

    bool _isTrigger = false;
    AssetRef<PhysicsMaterial> _material;
    const std::unique_ptr<ColliderState> _state;
};

/// Destroys a collider at once: the next line neither finds nor meets it any more.
void DestroyNow(const Ref<Collider>& collider);

}  // namespace Engine
