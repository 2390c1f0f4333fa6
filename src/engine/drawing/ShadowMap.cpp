#include "engine/drawing/ShadowMap.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/drawing/Pose.h"
#include "engine/system/Quality.h"

namespace Engine {

namespace {

/// The largest width that the map covers, in metres: its pixels must stay small. In a wider level, it covers
/// the part with objects if that fits and the viewer is there, and the viewer's surroundings otherwise.
constexpr float MaxCoveredSize = 144;
/// Parts of a level that rise less than this, in metres, count as the flat land or sea around it.
constexpr float MinHeight = 0.5f;
/// How far above the level, in metres along the sunlight, something can be and still cast a shadow on it.
constexpr float Headroom = 15;
/// If there is no level yet, more new triangles than this immediately count as one. Otherwise, new things
/// must first stay in place for some frames: weapons that players have just received move in the next frame.
constexpr size_t LevelTriangles = 2000;
constexpr int StillFrames = 60;
/// Tolerance for equal bounds, in metres: those of a level may be rounded differently when something joins
/// it.
constexpr float SamePlace = 0.01f;

constexpr const char* VertexShader = R"(
layout(location = 0) in vec3 position;
uniform mat4 worldToClip;
#ifdef HOLES
layout(location = 2) in vec2 uv;
out vec2 pixelUv;
#endif
void main() {
    vec4 x, y, z;
    ReadPose(x, y, z);
    vec4 p = vec4(position, 1.0);
    gl_Position = worldToClip * vec4(dot(x, p), dot(y, p), dot(z, p), 1.0);
#ifdef HOLES
    pixelUv = uv;
#endif
})";

constexpr const char* FragmentShader = R"(
#ifdef HOLES
uniform sampler2D picture;
in vec2 pixelUv;
void main() {
    if (texture(picture, pixelUv).a < 0.5) discard;
}
#else
void main() {}
#endif
)";

size_t HashOf(const DrawItem& item) {
    size_t hash = reinterpret_cast<uintptr_t>(item.mesh) ^ item.mesh->Revision();
    for (const float value : item.matrix.m) hash = hash * 0x100000001b3 ^ std::hash<float>()(value);
    return hash;
}

bool Casts(const DrawItem& item, Layers::Mask layers) {
    const bool isCastByFirstPart = item.shadowMesh && item.part > 0;
    return item.castsShadow && !isCastByFirstPart && (layers & Layers::Of(item.layer)) &&
           item.material->GetBlending() <= Blending::Cutout && !item.material->ShowsThroughWalls();
}

bool IsSame(const Bounds& a, const Bounds& b) {
    return Vector3::Distance(a.center, b.center) < SamePlace &&
           Vector3::Distance(a.extents, b.extents) < SamePlace;
}

}  // namespace

ShadowMap::ShadowMap(GraphicsDevice& device)
    : _device(device),
      _keptLevel(Size, Size, RenderTarget::Depth::Texture, false),
      _live(Size, Size, RenderTarget::Depth::Texture, false) {
    const std::string vertexShader = std::string(PoseShader) + VertexShader;
    const std::vector<std::string> defines[] = {{}, {"HOLES"}, {"SKINNED"}};
    for (int i = 0; i < 3; i++) {
        _programs[i] = GpuProgram(vertexShader.c_str(), FragmentShader, defines[i]);
        _worldUniforms[i] = _programs[i].Uniform("worldToClip");
        _poseUniforms[i] = _programs[i].Uniform("poses");
    }
    // Reading the map tests whether a point is in the shadow, and returns the mean of four pixels.
    _device.BindTexture(0, _live.DepthTexture());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

void ShadowMap::Update(std::span<const DrawItem> items, const Lighting& lighting, const Vector3& eye,
                       const ViewPlanes& viewPlanes, Layers::Mask layers) {
    _frame++;
    SortItems(items, layers);
    if (UpdateCoverage(lighting.sunDirection.Normalized(), eye, !_changed.empty())) {
        DrawLevel();
    } else if (!_changed.empty()) {
        RedrawChanges();
    }
    DrawMoving(viewPlanes);
}

void ShadowMap::Prepare(const DrawItem& item) {
    _device.SetTarget(_live);
    Draw({&item});
}

void ShadowMap::SortItems(std::span<const DrawItem> items, Layers::Mask layers) {
    size_t newTriangles = 0;
    _changed.clear();
    _level.clear();
    _moving.clear();
    std::vector<std::pair<const DrawItem*, TrackedItem*>> candidates;  // may become part of the level
    for (const DrawItem& item : items) {
        if (!Casts(item, layers)) continue;
        if (!item.bones.empty()) {
            _moving.push_back(&item);
            continue;
        }
        TrackedItem& tracked = _trackedItems[item.id];
        const size_t hash = HashOf(item);
        const bool isNew = tracked.frame == 0;
        if (!isNew && tracked.hash != hash) {
            if (tracked.isLevel) _changed.push_back(tracked.place);
            tracked.isLevel = false;
            tracked.hasMoved = true;
        }
        tracked.stillFrames++;
        tracked.hash = hash;
        tracked.frame = _frame;
        if (tracked.isLevel) {
            _level.push_back(&item);
        } else if (tracked.hasMoved) {
            _moving.push_back(&item);
        } else {
            candidates.emplace_back(&item, &tracked);
            newTriangles += item.mesh->Triangles().size() / 3;
        }
    }
    const bool isNewLevel = _level.empty() && newTriangles > LevelTriangles;
    for (const auto& [item, tracked] : candidates) {
        tracked->isLevel = isNewLevel || tracked->stillFrames > StillFrames;
        (tracked->isLevel ? _level : _moving).push_back(item);
        if (!tracked->isLevel) continue;
        tracked->place = item->bounds;
        _changed.push_back(item->bounds);
    }
    std::erase_if(_trackedItems, [this](const auto& entry) {
        const TrackedItem& tracked = entry.second;
        const bool isGone = tracked.frame != _frame;
        if (isGone && tracked.isLevel) _changed.push_back(tracked.place);
        return isGone;
    });
}

Bounds ShadowMap::FindCore(const Matrix4& worldToView) const {
    Bounds core;
    bool isEmpty = true;
    for (const DrawItem* item : _level) {
        for (const Mesh::Cell& cell : item->mesh->Cells()) {
            const Bounds place = cell.bounds.TransformedBy(item->matrix);
            if (!item->Shows(cell) || place.Size().y < MinHeight) continue;
            const Bounds seen = place.TransformedBy(worldToView);
            core = isEmpty ? seen : core.Including(seen);
            isEmpty = false;
        }
    }
    const bool fits = std::max(core.extents.x, core.extents.y) <= MaxCoveredSize / 2;
    return fits ? core : Bounds{};
}

bool ShadowMap::UpdateCoverage(const Vector3& direction, const Vector3& eye, bool hasLevelChanged) {
    const Quaternion rotation =
        Quaternion::LookRotation(direction, std::abs(direction.y) > 0.99f ? Vector3::Forward : Vector3::Up);
    const Matrix4 worldToView = Matrix4::Transform({}, rotation.Inverse(), Vector3::One);
    const Vector3 at = worldToView.TransformPoint(eye);
    Bounds covered = _covered;
    if (hasLevelChanged || direction != _direction) {
        _core = FindCore(worldToView);
        covered = {at, {10, 10, 10}};
        for (size_t i = 0; i < _level.size(); i++) {
            const Bounds bounds = _level[i]->bounds.TransformedBy(worldToView);
            covered = i == 0 ? bounds : covered.Including(bounds);
        }
        covered.extents.x = covered.extents.y = std::max(covered.extents.x, covered.extents.y) + 0.5f;
    }
    if (covered.extents.x * 2 > MaxCoveredSize || covered.extents.x == MaxCoveredSize / 2) {
        constexpr float step = MaxCoveredSize / 8;
        const bool isInCore = std::abs(at.x - _core.center.x) < _core.extents.x &&
                              std::abs(at.y - _core.center.y) < _core.extents.y;
        covered.extents.x = covered.extents.y = MaxCoveredSize / 2;
        covered.center.x = isInCore ? _core.center.x : std::round(at.x / step) * step;
        covered.center.y = isInCore ? _core.center.y : std::round(at.y / step) * step;
    }
    if (IsSame(covered, _covered) && direction == _direction) return false;

    _direction = direction;
    _covered = covered;
    const Vector3 min = covered.Min(), max = covered.Max();
    _worldToClip =
        Matrix4::Orthographic(min.x, max.x, min.y, max.y, min.z - Headroom, max.z + 1) * worldToView;
    _worldToMap =
        Matrix4::Transform({0.5f, 0.5f, 0.5f}, Quaternion::Identity, {0.5f, 0.5f, 0.5f}) * _worldToClip;
    _pixelSize = covered.extents.x * 2 / Size;
    return true;
}

void ShadowMap::DrawLevel() {
    _statistics.levelRedraws++;
    _device.SetTarget(_keptLevel);
    _device.ClearDepth();
    Draw(_level);
    _dirty.clear();
    Restore({0, 0, Size, Size});
}

void ShadowMap::RedrawChanges() {
    constexpr int most = Size * Size / 4;  // pixels; if there are more, the whole level is redrawn
    std::vector<Area> areas;
    int pixels = 0;
    for (const Bounds& place : _changed) {
        const Area area = AreaOf(place);
        if (area.IsEmpty()) continue;
        areas.push_back(area);
        pixels += (area.right - area.left) * (area.top - area.bottom);
        if (pixels > most) return DrawLevel();
    }
    for (const Area& area : areas) {
        _device.SetTarget(_keptLevel);
        _device.SetScissor(area.left, area.bottom, area.right - area.left, area.top - area.bottom);
        _device.ClearDepth();
        Draw(_level, &area);
        Restore(area);
    }
}

void ShadowMap::DrawMoving(const ViewPlanes& viewPlanes) {
    for (const Area& area : _dirty) Restore(area);
    _dirty.clear();
    std::erase_if(_moving, [&](const DrawItem* item) {
        const Bounds end{item->bounds.center + _direction * Headroom, item->bounds.extents};
        if (!item->bounds.Including(end).IsInView(viewPlanes)) return true;
        const Area area = AreaOf(item->bounds);
        if (area.IsEmpty()) return true;
        _dirty.push_back(area);
        return false;
    });
    _statistics.movingItems = static_cast<int>(_moving.size());
    if (_moving.empty()) return;
    _device.SetTarget(_live);
    Draw(_moving);
}

void ShadowMap::Draw(const std::vector<const DrawItem*>& items, const Area* within) {
    _device.SetDepth(DepthMode::TestAndWrite);
    _device.SetBlend(BlendMode::None);
    _device.SetCull(CullMode::None);
    // Keep the outermost pixels empty, so that everything outside the map is in the sun.
    Area shown{1, 1, Size - 1, Size - 1};
    if (within) {
        shown = {std::max(shown.left, within->left), std::max(shown.bottom, within->bottom),
                 std::min(shown.right, within->right), std::min(shown.top, within->top)};
        if (shown.IsEmpty()) return _device.ClearScissor();
    }
    _device.SetScissor(shown.left, shown.bottom, shown.right - shown.left, shown.top - shown.bottom);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    for (const int program : {0, 1, 2}) {
        bool isReady = false;
        for (const DrawItem* item : items) {
            const bool hasHoles =
                item->material->GetBlending() == Blending::Cutout && item->material->MainTexture();
            if (program != (!item->bones.empty() ? 2 : hasHoles ? 1 : 0)) continue;
            if (within && !within->Overlaps(AreaOf(item->bounds))) continue;
            if (!isReady) {
                isReady = true;
                _device.Use(_programs[program]);
                glUniformMatrix4fv(_worldUniforms[program], 1, GL_FALSE, _worldToClip.m.data());
            }
            if (program == 1)
                item->material->MainTexture()->Bind(_device, 0, Quality::Current().textureLimit);
            SetPoses(_poseUniforms[program], *item);
            if (item->shadowMesh) {
                item->shadowMesh->Draw(_device);
            } else if (within && !item->mesh->Cells().empty()) {
                DrawCells(*item, *within);
            } else {
                item->mesh->Draw(_device, item->part);
            }
        }
    }
    glDisable(GL_POLYGON_OFFSET_FILL);
    _device.ClearScissor();
}

void ShadowMap::DrawCells(const DrawItem& item, const Area& within) {
    for (const Mesh::Cell& cell : item.mesh->Cells()) {
        if (item.Shows(cell) && within.Overlaps(AreaOf(cell.bounds.TransformedBy(item.matrix))))
            item.mesh->Draw(_device, cell.triangles);
    }
}

ShadowMap::Area ShadowMap::AreaOf(const Bounds& bounds) const {
    const Bounds on = bounds.TransformedBy(_worldToMap);
    const auto pixel = [](float part, int margin) {
        return std::clamp(static_cast<int>(std::floor(part * Size)) + margin, 0, Size);
    };
    return {pixel(on.Min().x, -1), pixel(on.Min().y, -1), pixel(on.Max().x, 2), pixel(on.Max().y, 2)};
}

void ShadowMap::Restore(const Area& area) {
    _device.CopyDepth(_keptLevel, _live, area.left, area.bottom, area.right - area.left,
                      area.top - area.bottom);
}

}  // namespace Engine
