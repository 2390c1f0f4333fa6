#pragma once

#include <memory>

#include "engine/physics/JointState.h"

namespace Engine {

/// Moves all bodies, step by step, and tells components what touches what.
class BodyWorld {
  public:
    explicit BodyWorld(World& world);
    ~BodyWorld();
    static BodyWorld& Current();

    // --- Called by components as they are switched on and off ---

    void Add(ColliderState& collider) { MarkChanged(collider); }
    /// Tells listeners at once that it has left all triggers.
    void Remove(ColliderState& collider);
    void Add(BodyState& body);
    void Remove(BodyState& body);
    void Add(JointState& joint);
    void Remove(JointState& joint);

    /// Its shape, layer, material or trigger flag is another one: the next step takes it anew.
    void MarkChanged(ColliderState& collider);
    /// Makes a body's mass and inertia known before the next step.
    void Build(BodyState& body);

  private:
    void MarkColliders(const BodyState& body);

    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace Engine
