#pragma once

#include <memory>

#include "engine/physics/JointState.h"

namespace Engine {

/// Moves all bodies, step by step, and notifies components of what touches what.
class BodyWorld {
  public:
    explicit BodyWorld(World& world);
    ~BodyWorld();
    static BodyWorld& Current();

    // --- Called by components when they are enabled or disabled ---

    void Add(ColliderState& collider) { MarkChanged(collider); }
    /// Immediately tells listeners that it has left all triggers.
    void Remove(ColliderState& collider);
    void Add(BodyState& body);
    void Remove(BodyState& body);
    void Add(JointState& joint);
    void Remove(JointState& joint);

    /// Call this when its shape, layer, material or trigger flag has changed, so that the next step updates
    /// it.
    void MarkChanged(ColliderState& collider);
    /// Computes a body's mass and inertia before the next step.
    void Build(BodyState& body);

  private:
    void MarkColliders(const BodyState& body);

    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine
