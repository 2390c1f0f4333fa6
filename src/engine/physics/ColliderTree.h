#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/physics/ColliderShape.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

struct btDbvtNode;

namespace Engine {

struct BodyState;
struct FixedBody;

/// The state of a collider for casts and bodies.
struct ColliderState final : PoseWatcher {
    explicit ColliderState(Collider& owner) : collider(owner) {}

    Collider& collider;
    Transform* transform = nullptr;        // null until it is first enabled
    std::unique_ptr<ColliderShape> shape;  // created again after its fields have changed
    Bounds bounds;
    int layer = 0;
    Vector3 scale;

    btDbvtNode* leaf = nullptr;  // set while it is enabled
    bool isMoved = false;        // to be updated before the next cast

    // For bodies; see BodyWorld.cpp.
    uint32_t number = 0;                   // identifies it; assigned in its first step
    uint32_t poseRevision = 0;             // how often UpdatePose was called
    BodyState* body = nullptr;             // the body that it is part of
    std::shared_ptr<FixedBody> fixedBody;  // otherwise, what bodies collide with
    bool isListed = false;                 // to be updated in the next step
    int touchCount = 0;                    // the number of colliders that it touches

    /// Updates shape, bounds and layer.
    void UpdatePose();
    void OnPoseChanged() override;
};

/// All enabled colliders, in a tree of boxes. Changes are collected and applied before the next query.
class ColliderTree {
  public:
    explicit ColliderTree(World& world);
    ~ColliderTree();
    static ColliderTree& Current();

    void Add(ColliderState& state);
    void Remove(ColliderState& state);
    void MarkMoved(ColliderState& state) { _moved.push_back(&state); }
    void Refresh();

    std::optional<RayHit> Cast(const Vector3& start, const PreciseVector& direction, double length,
                               Layers::Mask layers);
    /// Visits the colliders whose boxes touch `space`.
    void VisitNear(const Bounds& space, const std::function<void(const ColliderState&)>& visitor);

  private:
    struct Tree;
    std::unique_ptr<Tree> _tree;
    std::vector<ColliderState*> _moved;
};

}  // namespace Engine
