#include "engine/physics/CollisionMesh.h"

#include <BulletCollision/CollisionShapes/btCollisionShape.h>
#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>
#include <array>
#include <unordered_map>

#include "engine/drawing/Mesh.h"

namespace Engine {
namespace {

constexpr uint32_t MaxTrianglesInLeaf = 4;
constexpr size_t MaxDepth = 64;

struct Box {
    Vector3 min{INFINITY, INFINITY, INFINITY}, max{-INFINITY, -INFINITY, -INFINITY};

    void Add(const Vector3& point) {
        min = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
    }
    void Add(const Box& box) {
        Add(box.min);
        Add(box.max);
    }
    float Surface() const {
        const Vector3 size = max - min;
        return size.x < 0 ? 0 : size.x * size.y + size.y * size.z + size.z * size.x;
    }
};

float Along(const Vector3& v, int axis) {
    return axis == 0 ? v.x : axis == 1 ? v.y : v.z;
}

}  // namespace

/// Sorts the triangles into the tree, from the root down.
struct CollisionMesh::Builder {
    struct Item {
        Box box;
        Vector3 center;
        uint32_t triangle;
    };
    std::vector<Item> items;
    std::vector<Node>& nodes;

    void Build(uint32_t begin, uint32_t end, size_t depth) {
        Box box, centers;
        for (uint32_t i = begin; i < end; i++) {
            box.Add(items[i].box);
            centers.Add(items[i].center);
        }
        const Vector3 margin{CastRay::BoxMargin, CastRay::BoxMargin, CastRay::BoxMargin};
        const size_t node = nodes.size();
        nodes.push_back({box.min - margin, begin, box.max + margin, end - begin});
        if (end - begin <= MaxTrianglesInLeaf) return;

        const uint32_t middle = Split(begin, end, centers, depth);
        nodes[node].count = 0;
        Build(begin, middle, depth + 1);
        nodes[node].first = uint32_t(nodes.size());
        Build(middle, end, depth + 1);
    }

    /// Splits where the total surface of both boxes, weighted by their number of triangles, is smallest.
    uint32_t Split(uint32_t begin, uint32_t end, const Box& centers, size_t depth) {
        const Vector3 size = centers.max - centers.min;
        const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
        const auto byCenter = [axis](const Item& a, const Item& b) {
            return Along(a.center, axis) < Along(b.center, axis);
        };
        const uint32_t half = begin + (end - begin) / 2;

        constexpr int BinCount = 16;
        const float start = Along(centers.min, axis);
        const float scale = float(BinCount) / Along(size, axis);
        // Splitting in half limits the depth, and separates triangles that are at the same position.
        if (depth > MaxDepth / 2 || !std::isfinite(scale)) {
            std::nth_element(items.begin() + begin, items.begin() + half, items.begin() + end, byCenter);
            return half;
        }
        const auto binOf = [&](const Item& item) {
            return std::min(int((Along(item.center, axis) - start) * scale), BinCount - 1);
        };
        std::array<Box, BinCount> boxes;
        std::array<uint32_t, BinCount> counts{};
        for (uint32_t i = begin; i < end; i++) {
            const auto bin = size_t(binOf(items[i]));
            boxes[bin].Add(items[i].box);
            counts[bin]++;
        }
        std::array<float, BinCount> costs{};
        Box left, right;
        uint32_t leftCount = 0, rightCount = 0;
        for (size_t i = 0; i + 1 < BinCount; i++) {
            if (counts[i]) left.Add(boxes[i]);
            leftCount += counts[i];
            costs[i] += left.Surface() * float(leftCount);
            const size_t j = BinCount - 1 - i;
            if (counts[j]) right.Add(boxes[j]);
            rightCount += counts[j];
            costs[j - 1] += right.Surface() * float(rightCount);
        }
        const auto best = int(std::min_element(costs.begin(), costs.end() - 1) - costs.begin());
        const auto middle = std::partition(items.begin() + begin, items.begin() + end,
                                           [&](const Item& item) { return binOf(item) <= best; });
        const auto cut = uint32_t(middle - items.begin());
        return cut == begin || cut == end ? half : cut;
    }
};

std::shared_ptr<const CollisionMesh> CollisionMesh::Of(const std::shared_ptr<Mesh>& mesh) {
    struct Known {
        std::weak_ptr<Mesh> mesh;  // addresses are reused
        unsigned revision;
        std::weak_ptr<const CollisionMesh> triangles;
    };
    static thread_local auto& all = *new std::unordered_map<const Mesh*, Known>;
    if (!mesh) return std::make_shared<const CollisionMesh>(std::vector<Vector3>(), std::vector<uint32_t>());

    Known& known = all[mesh.get()];
    auto triangles = known.triangles.lock();
    if (!triangles || known.mesh.lock() != mesh || known.revision != mesh->Revision()) {
        triangles = std::make_shared<const CollisionMesh>(mesh->Vertices(), mesh->Triangles());
        known = {mesh, mesh->Revision(), triangles};
        std::erase_if(all, [](const auto& entry) { return entry.second.triangles.expired(); });
    }
    return triangles;
}

CollisionMesh::CollisionMesh(const std::vector<Vector3>& vertices, const std::vector<uint32_t>& indices) {
    std::vector<Triangle> triangles;
    Builder builder{{}, _nodes};
    Box all;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const Triangle triangle{vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]};
        const double area = PreciseVector::Cross(PreciseVector(triangle.b) - triangle.a,
                                                 PreciseVector(triangle.c) - triangle.a)
                                .Length();
        if (!(area > 1e-14) || !std::isfinite(area)) continue;  // nothing can hit it
        Builder::Item item{{}, {}, uint32_t(triangles.size())};
        item.box.Add(triangle.a);
        item.box.Add(triangle.b);
        item.box.Add(triangle.c);
        item.center = (item.box.min + item.box.max) / 2;
        all.Add(item.box);
        builder.items.push_back(item);
        triangles.push_back(triangle);
    }
    if (triangles.empty()) return;

    _bounds = Bounds::FromCorners(all.min, all.max);
    builder.Build(0, uint32_t(triangles.size()), 0);
    _triangles.reserve(triangles.size());
    for (const Builder::Item& item : builder.items) _triangles.push_back(triangles[item.triangle]);
}

namespace {

/// Hits the triangle only from its front.
void CastAtTriangle(const CastRay& ray, const CollisionMesh::Triangle& triangle, CastHit& nearest) {
    const PreciseVector a = triangle.a;
    const PreciseVector ab = PreciseVector(triangle.b) - a, ac = PreciseVector(triangle.c) - a;
    const PreciseVector normal = PreciseVector::Cross(ab, ac);
    const double approach = -PreciseVector::Dot(ray.direction, normal);
    if (approach <= 0) return;

    const PreciseVector toStart = ray.start - a;
    const double height = PreciseVector::Dot(toStart, normal);
    if (height < 0 || height >= nearest.distance * approach) return;

    // Neighbours overlap slightly, so that no cast slips through between them.
    constexpr double Overlap = 1e-9;
    const PreciseVector across = PreciseVector::Cross(toStart, ray.direction);
    const double u = PreciseVector::Dot(ac, across), v = -PreciseVector::Dot(ab, across);
    if (u < -Overlap * approach || v < -Overlap * approach || u + v > (1 + Overlap) * approach) return;

    const double skin = ColliderShape::Skin;
    if (height * height <= skin * skin * PreciseVector::Dot(normal, normal)) return;
    nearest = {height / approach, normal};
}

}  // namespace

void CollisionMesh::Cast(const CastRay& ray, CastHit& nearest) const {
    if (_nodes.empty()) return;
    struct Task {
        uint32_t node;
        float distance;
    };
    std::array<Task, MaxDepth * 2> tasks;
    size_t count = 0;
    auto length = float(nearest.distance);
    const float start = ray.DistanceTo(_nodes[0].min, _nodes[0].max, length);
    if (std::isfinite(start)) tasks[count++] = {0, start};
    while (count > 0) {
        const Task task = tasks[--count];
        if (task.distance > length) continue;
        uint32_t index = task.node;
        // Descend to the nearer child and keep the other one for later.
        while (_nodes[index].count == 0) {
            const uint32_t first = index + 1, second = _nodes[index].first;
            const float toFirst = ray.DistanceTo(_nodes[first].min, _nodes[first].max, length);
            const float toSecond = ray.DistanceTo(_nodes[second].min, _nodes[second].max, length);
            const bool isFirst = toFirst <= toSecond;
            const float far = isFirst ? toSecond : toFirst;
            if (std::isfinite(far)) tasks[count++] = {isFirst ? second : first, far};
            index = isFirst ? first : second;
            if (!std::isfinite(isFirst ? toFirst : toSecond)) {
                index = UINT32_MAX;
                break;
            }
        }
        if (index == UINT32_MAX) continue;
        const Node& leaf = _nodes[index];
        for (uint32_t i = leaf.first; i < leaf.first + leaf.count; i++)
            CastAtTriangle(ray, _triangles[i], nearest);
        length = float(nearest.distance);
    }
}

void CollisionMesh::VisitNear(const Bounds& space,
                              const std::function<void(const Triangle&, int index)>& visitor) const {
    if (_nodes.empty()) return;
    const Vector3 low = space.Min(), high = space.Max();
    const auto touches = [&](const Vector3& min, const Vector3& max) {
        return low.x <= max.x && low.y <= max.y && low.z <= max.z &&  //
               min.x <= high.x && min.y <= high.y && min.z <= high.z;
    };
    std::array<uint32_t, MaxDepth * 2> tasks;
    size_t count = 0;
    tasks[count++] = 0;
    while (count > 0) {
        const uint32_t index = tasks[--count];
        const Node& node = _nodes[index];
        if (!touches(node.min, node.max)) continue;
        if (node.count == 0) {
            tasks[count++] = node.first;
            tasks[count++] = index + 1;
            continue;
        }
        for (uint32_t i = node.first; i < node.first + node.count; i++) {
            const Triangle& triangle = _triangles[i];
            Box box;
            box.Add(triangle.a);
            box.Add(triangle.b);
            box.Add(triangle.c);
            if (touches(box.min, box.max)) visitor(triangle, int(i));
        }
    }
}

// --- Hull ---

namespace {

std::vector<Vector3> ReachingFarthest(const std::vector<CollisionMesh::Triangle>& triangles) {
    std::vector<Vector3> points;
    for (const auto& triangle : triangles) points.insert(points.end(), {triangle.a, triangle.b, triangle.c});
    const auto less = [](const Vector3& a, const Vector3& b) {
        return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
    };
    std::sort(points.begin(), points.end(), less);
    points.erase(std::unique(points.begin(), points.end()), points.end());
    if (points.size() <= size_t(CollisionMesh::MaxCorners)) return points;

    // Directions that are evenly spread over a sphere, along a spiral.
    std::vector<Vector3> farthest;
    for (int i = 0; i < CollisionMesh::MaxCorners; i++) {
        const float y = 1 - 2 * (float(i) + 0.5f) / float(CollisionMesh::MaxCorners);
        const float ring = std::sqrt(1 - y * y), angle = float(i) * 2.3999632f;
        const Vector3 direction{ring * std::cos(angle), y, ring * std::sin(angle)};
        farthest.push_back(
            *std::max_element(points.begin(), points.end(), [&](const Vector3& a, const Vector3& b) {
                return Vector3::Dot(a, direction) < Vector3::Dot(b, direction);
            }));
    }
    std::sort(farthest.begin(), farthest.end(), less);
    farthest.erase(std::unique(farthest.begin(), farthest.end()), farthest.end());
    return farthest;
}

}  // namespace

const CollisionMesh::Hull& CollisionMesh::GetHull() const {
    if (_hull) return *_hull;
    auto hull = std::make_unique<Hull>();
    const std::vector<Vector3> points = ReachingFarthest(_triangles);
    btConvexHullComputer computer;
    if (points.size() >= 3) computer.compute(&points[0].x, sizeof(Vector3), int(points.size()), 0, 0);
    for (int i = 0; i < computer.vertices.size(); i++) {
        const btVector3& corner = computer.vertices[i];
        hull->corners.push_back({corner.x(), corner.y(), corner.z()});
    }
    PreciseVector middle;
    for (const Vector3& corner : hull->corners)
        middle = middle + PreciseVector(corner) * (1.0 / double(hull->corners.size()));

    for (int i = 0; i < computer.faces.size(); i++) {
        const btConvexHullComputer::Edge* const first = &computer.edges[computer.faces[i]];
        const Vector3 a = hull->corners[size_t(first->getSourceVertex())];
        for (const auto* edge = first->getNextEdgeOfFace();
             edge->getTargetVertex() != first->getSourceVertex(); edge = edge->getNextEdgeOfFace()) {
            Triangle triangle{a, hull->corners[size_t(edge->getSourceVertex())],
                              hull->corners[size_t(edge->getTargetVertex())]};
            PreciseVector normal =
                PreciseVector::Cross(PreciseVector(triangle.b) - a, PreciseVector(triangle.c) - a);
            const double length = normal.Length();
            if (length < 1e-14) continue;
            if (PreciseVector::Dot(normal, PreciseVector(a) - middle) < 0) {
                std::swap(triangle.b, triangle.c);
                normal = -normal;
            }
            normal = normal * (1 / length);
            hull->triangles.push_back(triangle);
            hull->faces.push_back({normal, -PreciseVector::Dot(normal, a)});
        }
    }
    _hull = std::move(hull);
    return *_hull;
}

}  // namespace Engine
