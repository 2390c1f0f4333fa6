#pragma once

#include <memory>

#include "engine/math/Bounds.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/scene/Transform.h"

namespace Engine {

class ColliderShape;
struct ColliderState;

/// Base class of the shapes that casts hit and bodies collide with. The shape moves and scales with its
/// object.
///
/// With a `RigidBody` on the same object, it is part of that body; otherwise, bodies treat it as static. A
/// trigger stops neither bodies nor characters, but reports what is in it (see PhysicsListeners.h).
class Collider : public Component {
    REFLECTED(Collider, Component)

  public:
    ~Collider() override;

    bool IsTrigger() const { return _isTrigger; }
    void SetTrigger(bool isTrigger);
    /// If null, the defaults of PhysicsMaterial apply.
    const AssetRef<PhysicsMaterial>& Material() const { return _material; }
    void SetMaterial(AssetRef<PhysicsMaterial> material);

    /// Returns the box around it in world space, even while it is disabled.
    Bounds WorldBounds() const;

  protected:
    Collider();

    /// Creates the shape that the fields describe.
    virtual std::unique_ptr<ColliderShape> MakeShape() const = 0;
    /// Call this after changing a field of the shape.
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

/// Destroys a collider immediately: the next line of code no longer finds or hits it.
void DestroyNow(const Ref<Collider>& collider);

}  // namespace Engine
