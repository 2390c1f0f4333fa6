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

/// What a collider keeps for casts and bodies.
struct ColliderState final : PoseWatcher {
    explicit ColliderState(Collider& owner) : collider(owner) {}

    Collider& collider;
    Transform* transform = nullptr;        // set while it is switched on
    std::unique_ptr<ColliderShape> shape;  // made again after its fields have changed
    Bounds bounds;
    int layer = 0;
    Vector3 scale;

    btDbvtNode* leaf = nullptr;  // set while it is switched on
    bool isMoved = false;        // waits for the next cast

    // For bodies; see BodyWorld.cpp.
    uint32_t number = 0;                   // in the order in which colliders were switched on
    uint32_t placeCount = 0;               // how often it was put into the world
    BodyState* body = nullptr;             // that it is a part of
    std::shared_ptr<FixedBody> fixedBody;  // else what bodies bump into
    bool isListed = false;                 // waits for the next step
    int touchCount = 0;                    // how many others it touches

    /// Brings shape, bounds and layer up to date.
    void Place();
    void OnPoseChanged() override;
};

/// All colliders that are switched on, in a tree of boxes. Changes are collected and taken in before the next
/// look at it.
class ColliderTree {
  public:
    explicit ColliderTree(World& world);
    ~ColliderTree();
    static ColliderTree& Current();

    void Add(ColliderState& state);
    void Remove(ColliderState& state);
    void MarkMoved(ColliderState& state) { _moved.push_back(&state); }
    void Refresh();

    std::optional<RayHit> Cast(const Vector3& start, const Precise& direction, double length,
                               Layers::Mask layers);
    /// Visits the colliders whose boxes touch this one.
    void VisitNear(const Bounds& space, const std::function<void(const ColliderState&)>& visitor);

  private:
    struct Tree;
    std::unique_ptr<Tree> _tree;
    std::vector<ColliderState*> _moved;
};

}  // namespace Engine
