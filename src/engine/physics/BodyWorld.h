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

    // --- Called by components ---

    void Add(ColliderState& collider) { MarkChanged(collider); }
    /// Ends all its contacts. Trigger listeners are notified immediately.
    void Remove(ColliderState& collider);
    void Add(BodyState& body);
    void Remove(BodyState& body);
    void Add(JointState& joint);
    void Remove(JointState& joint);

    /// Makes the next step update a collider whose shape, layer or material has changed.
    void MarkChanged(ColliderState& collider);
    /// Applies changed settings now instead of in the next step, so that the body's inertia is up to date.
    void Build(BodyState& body);

  private:
    void MarkColliders(const BodyState& body);

    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine
