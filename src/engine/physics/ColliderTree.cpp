#include "engine/physics/ColliderTree.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/BodyWorld.h"

namespace Engine {
namespace {

btDbvtVolume VolumeOf(const Bounds& bounds, float margin) {
    const Vector3 min = bounds.Min(), max = bounds.Max();
    return btDbvtVolume::FromMM({min.x - margin, min.y - margin, min.z - margin},
                                {max.x + margin, max.y + margin, max.z + margin});
}

Vector3 ToVector(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}

// One per thread, like worlds.
thread_local ColliderTree* current = nullptr;

}  // namespace

// --- The state of a collider ---

void ColliderState::UpdatePose() {
    const Ref<Transform> pose = collider.GetTransform();
    if (!shape) shape = collider.MakeShape();
    bounds = shape->UpdatePose(pose->Position(), pose->Rotation(), pose->WorldScale());
    // A single pose that is not a number would break the tree for all others.
    if (!std::isfinite(bounds.center.LengthSquared() + bounds.extents.LengthSquared())) bounds = {};
    poseRevision++;

    const int newLayer = collider.GetObject()->Layer();
    const Vector3 newScale = pose->WorldScale();
    if (leaf && (newLayer != layer || newScale != scale)) BodyWorld::Current().MarkChanged(*this);
    layer = newLayer;
    scale = newScale;
}

void ColliderState::OnPoseChanged() {
    if (isMoved || !leaf) return;
    isMoved = true;
    ColliderTree::Current().MarkMoved(*this);
}

// --- The tree ---

struct ColliderTree::Tree {
    btDbvt boxes;
    std::vector<std::pair<const btDbvtNode*, float>> tasks;  // kept, so that casts don't allocate memory
};

ColliderTree::ColliderTree(World&) : _tree(std::make_unique<Tree>()) {
    current = this;
}
ColliderTree::~ColliderTree() {
    current = nullptr;
}

ColliderTree& ColliderTree::Current() {
    return current ? *current : World::Current().System<ColliderTree>();
}

void ColliderTree::Add(ColliderState& state) {
    state.transform = state.collider.GetTransform().Get();
    state.UpdatePose();
    state.leaf = _tree->boxes.insert(VolumeOf(state.bounds, CastRay::BoxMargin), &state);
    state.transform->AddWatcher(&state);
}

void ColliderTree::Remove(ColliderState& state) {
    if (!state.leaf) return;
    state.transform->RemoveWatcher(&state);
    _tree->boxes.remove(state.leaf);
    state.leaf = nullptr;
    if (state.isMoved) std::erase(_moved, &state);
    state.isMoved = false;
}

void ColliderTree::Refresh() {
    while (!_moved.empty()) {
        ColliderState& state = *_moved.back();
        _moved.pop_back();
        state.isMoved = false;
        state.UpdatePose();
        btDbvtVolume volume = VolumeOf(state.bounds, CastRay::BoxMargin);
        // A margin keeps the next small movements from changing the tree.
        if (!state.leaf->volume.Contain(volume)) {
            volume.Expand(btVector3(0.1f, 0.1f, 0.1f));
            _tree->boxes.update(state.leaf, volume);
        }
    }
}

std::optional<RayHit> ColliderTree::Cast(const Vector3& start, const PreciseVector& direction, double length,
                                         Layers::Mask layers) {
    Refresh();
    const CastRay ray(start, direction);
    CastHit hit{length, {}};
    const ColliderState* met = nullptr;

    auto& tasks = _tree->tasks;
    tasks.clear();
    const auto add = [&](const btDbvtNode* node) {
        const auto& volume = node->volume;
        const float distance =
            ray.DistanceTo(ToVector(volume.Mins()), ToVector(volume.Maxs()), float(hit.distance));
        if (std::isfinite(distance)) tasks.emplace_back(node, distance);
    };
    if (_tree->boxes.m_root) add(_tree->boxes.m_root);
    while (!tasks.empty()) {
        const auto [node, distance] = tasks.back();
        tasks.pop_back();
        if (double(distance) > hit.distance) continue;
        if (node->isinternal()) {
            const size_t count = tasks.size();
            add(node->childs[0]);
            add(node->childs[1]);
            // Visit the nearer one first.
            if (tasks.size() == count + 2 && tasks[count].second < tasks[count + 1].second) {
                std::swap(tasks[count], tasks[count + 1]);
            }
            continue;
        }
        const auto& state = *static_cast<const ColliderState*>(node->data);
        if (!(layers & Layers::Of(state.layer))) continue;
        const double before = hit.distance;
        state.shape->Cast(ray, hit);
        if (hit.distance < before) met = &state;
    }
    if (!met) return std::nullopt;
    const double normalLength = hit.normal.Length();
    return RayHit{(ray.start + direction * hit.distance).Rounded(),
                  (hit.normal * (1 / normalLength)).Rounded(), float(hit.distance), &met->collider};
}

void ColliderTree::VisitNear(const Bounds& space, const std::function<void(const ColliderState&)>& visitor) {
    Refresh();
    struct Visit : btDbvt::ICollide {
        explicit Visit(const std::function<void(const ColliderState&)>& operation) : visitor(operation) {}
        void Process(const btDbvtNode* leaf) override {
            visitor(*static_cast<const ColliderState*>(leaf->data));
        }
        const std::function<void(const ColliderState&)>& visitor;
    } visit(visitor);
    if (_tree->boxes.m_root) _tree->boxes.collideTV(_tree->boxes.m_root, VolumeOf(space, 0), visit);
}

}  // namespace Engine
