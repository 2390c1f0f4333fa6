#include "engine/physics/CharacterCapsule.h"

#include <algorithm>

#include "engine/physics/CapsuleShape.h"
#include "engine/physics/ColliderTree.h"
#include "engine/scene/Clock.h"

namespace Engine {

FIELDS(CharacterCapsule, _center, _radius, _height, _slopeLimit, _stepHeight)

namespace {

// The overlap that may remain, and the distance at which ground counts as touched.
constexpr float MaxOverlap = 0.0001f;
constexpr float TouchDistance = 0.002f;
// Surfaces steeper than this, about 78 degrees, only count as ground if they have stopped a fall.
constexpr float MinSupport = 0.2f;
// How far a roof may push aside a character that an edge has lifted, in metres: about as far as it runs in a
// frame.
constexpr float MaxShift = 0.08f;
constexpr int MaxPushes = 12;
constexpr int MaxSteps = 1000;

/// One move, in short steps. After each step, the capsule is pushed out of whatever it has run into.
struct Walk {
    UprightCapsule capsule;
    Obstacles obstacles;
    float minGroundNormalY;  // minimum for ground that can be walked on
    float stepHeight;
    bool isSupported;

    void Go(const Vector3& movement) {
        const int count = std::min(ToInt32(movement.Length() / (capsule.radius / 2)), MaxSteps - 1) + 1;
        for (int i = 0; i < count; i++) {
            const Vector3 before = capsule.center;
            const float overlapBefore = DeepestOverlap();
            capsule.center += movement / float(count);
            PushOut();
            // If wedged in, don't move, so that the capsule is not squeezed through something.
            const float overlap = DeepestOverlap();
            if (overlap > 0.001f && overlap > overlapBefore) capsule.center = before;
        }
    }

    /// If a fall has stopped, even steep walls count as ground: the character may be stuck between two.
    bool TouchesGround(bool hasStopped) {
        UprightCapsule wider = capsule;
        wider.radius += TouchDistance;
        for (const auto& overlap : obstacles.FindOverlaps(wider)) {
            if (overlap.normal.y > (hasStopped ? 0.01f : MinSupport)) return true;
        }
        return false;
    }

  private:
    float DeepestOverlap() {
        float deepest = 0;
        for (const auto& overlap : obstacles.FindOverlaps(capsule))
            deepest = std::max(deepest, overlap.depth);
        return deepest;
    }

    void PushOut() {
        for (int i = 0; i < MaxPushes; i++) {
            const auto& overlaps = obstacles.FindOverlaps(capsule);
            const auto deepest =
                std::max_element(overlaps.begin(), overlaps.end(),
                                 [](const auto& a, const auto& b) { return a.depth < b.depth; });
            if (deepest == overlaps.end() || deepest->depth <= MaxOverlap) return;
            Push(*deepest);
        }
    }

    void Push(const Obstacles::Overlap overlap) {
        const Vector3 aside{overlap.normal.x, 0, overlap.normal.z};
        const float sideways = aside.Length();
        const float distance = capsule.radius - overlap.depth;
        // An edge that is `other` away in one direction just touches the capsule at this distance in the
        // perpendicular one.
        const auto edgeDistance = [&](float other) {
            return std::sqrt(std::max(capsule.radius * capsule.radius - other * other, 0.f));
        };
        // Ground pushes straight up, so that characters don't slide down a slope on which they stand. But an
        // edge counts as a wall if a low roof above it would throw the character aside.
        if (overlap.normal.y >= minGroundNormalY) {
            UprightCapsule lifted = capsule;
            lifted.center.y += overlap.isFlat
                                   ? overlap.depth / overlap.normal.y
                                   : edgeDistance(distance * sideways) - distance * overlap.normal.y;
            if (overlap.isFlat || !IsThrownByRoof(lifted)) {
                capsule = lifted;
                isSupported = true;
                return;
            }
        }
        if (isSupported && ClimbStep(overlap, aside, sideways)) return;
        // Everything else pushes aside like a wall, except for ceilings that are level or hit in the air.
        const bool isCeiling = overlap.normal.y < -0.5f && !isSupported;
        if (isCeiling || sideways < 0.05f) {
            capsule.center += overlap.normal * overlap.depth;
        } else {
            capsule.center +=
                aside / sideways *
                (overlap.isFlat ? overlap.depth / sideways
                                : edgeDistance(distance * overlap.normal.y) - distance * sideways);
        }
    }

    /// Whether a roof would push the character far aside. An almost level one does, even if it overlaps only
    /// slightly.
    bool IsThrownByRoof(const UprightCapsule& lifted) {
        return std::ranges::any_of(obstacles.FindOverlaps(lifted), [this](const auto& overlap) {
            const float sideways = std::hypot(overlap.normal.x, overlap.normal.z);
            return overlap.normal.y < -minGroundNormalY && overlap.depth > MaxShift * sideways;
        });
    }

    /// Rolls the capsule up over a low edge if there is ground to stand on behind it.
    bool ClimbStep(const Obstacles::Overlap& overlap, const Vector3& aside, float sideways) {
        if (overlap.normal.y < -0.1f || sideways < 0.05f) return false;
        const Vector3 behind = overlap.point - aside / sideways * 0.01f;
        const float feet = capsule.Feet();
        const auto top =
            obstacles.FindGround(behind.x, behind.z, std::max(feet + 0.001f, overlap.point.y - 0.01f),
                                 feet + stepHeight, minGroundNormalY);
        if (!top) return false;
        const Vector3 toEdge = overlap.point - capsule.center;
        const float across2 = toEdge.x * toEdge.x + toEdge.z * toEdge.z;
        const float height = std::sqrt(std::max(capsule.radius * capsule.radius - across2, 0.f));
        UprightCapsule lifted = capsule;
        lifted.center.y = *top + height + capsule.core;
        if (lifted.center.y <= capsule.center.y) return false;
        for (const auto& other : obstacles.FindOverlaps(lifted)) {
            if (other.normal.y < -0.1f && other.depth > MaxOverlap) return false;  // no room for the head
        }
        capsule = lifted;
        return true;
    }
};

}  // namespace

std::unique_ptr<ColliderShape> CharacterCapsule::MakeShape() const {
    return std::make_unique<CapsuleShape>(_center, _radius, _height, 1, true);
}

void CharacterCapsule::Move(const Vector3& movement) {
    if (!std::isfinite(movement.LengthSquared())) {
        throw ArgumentError("'" + Name() + "' cannot move by " + Engine::ToText(movement));
    }
    const Ref<Transform> transform = GetTransform();
    const Vector3 position = transform->Position(), scale = transform->WorldScale();
    const float radius = std::max(_radius * std::max(std::abs(scale.x), std::abs(scale.z)), 0.01f);
    const float core = std::max(std::abs(_height * scale.y) / 2 - radius, 0.f);
    const Vector3 start = position + transform->Rotation() * Vector3::Scale(_center, scale);
    Walk walk{{start, radius, core},
              {},
              std::cos(_slopeLimit * DegreesToRadians),
              _stepHeight,
              _isGrounded && movement.y <= 0};

    const float room = TouchDistance + _stepHeight + radius;
    const Vector3 reach{radius + room, radius + core + room, radius + room};
    const Bounds space = Bounds{start, reach}.Including(Bounds{start + movement, reach});
    const int layer = GetObject()->Layer();
    ColliderTree::Current().VisitNear(space, [&](const ColliderState& other) {
        if (other.collider.IsTrigger() || !Layers::CanCollide(layer, other.layer)) return;
        if (other.transform->IsChildOf(transform)) return;  // itself and what it carries
        other.shape->AddObstacles(space, walk.obstacles);
    });

    walk.Go(movement);
    const Vector3 moved = walk.capsule.center - start;
    transform->SetPosition(position + moved);
    const bool hasStopped = movement.y < 0 && moved.y > movement.y * 0.1f;
    _isGrounded = movement.y <= 0 && walk.TouchesGround(hasStopped);
    const float time = Clock::FrameTime();
    _velocity = time > 0 ? moved / time : Vector3();
}

void CharacterCapsule::SetCenter(const Vector3& center) {
    if (center == _center) return;
    _center = center;
    MarkChanged();
}
void CharacterCapsule::SetRadius(float radius) {
    if (radius == _radius) return;
    _radius = radius;
    MarkChanged();
}
void CharacterCapsule::SetHeight(float height) {
    if (height == _height) return;
    _height = height;
    MarkChanged();
}

}  // namespace Engine
