#include "engine/canvas/RectTransform.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/Canvas.h"

namespace Engine {

FIELDS(RectTransform, _anchorMin, _anchorMax, _pivot, _position, _width, _height, _dock, _margins)

// --- How it is tied to its parent ---

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    _anchorMin = min;
    _anchorMax = max;
    Update();
}
void RectTransform::SetPivot(Vector2 pivot) {
    if (pivot == _pivot) return;
    _pivot = pivot;
    Update(true);
}
void RectTransform::SetAnchoredPosition(Vector2 position) {
    _position = position;
    Update();
}
void RectTransform::SetSizeOffset(Vector2 offset) {
    _width = offset.x;
    _height = offset.y;
    Update();
}
void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    _position = min + Vector2::Scale(max - min, _pivot);
    SetSizeOffset(max - min);
}

void RectTransform::SetDock(Dock dock) {
    // For each axis: at the start, in the middle, at the end, or from start to end.
    enum Place { Start, Middle, End, All };
    static constexpr Place places[][2] = {
        {Middle, Middle}, {Start, End},   {Middle, End},   {End, End},   {Start, Middle}, {Middle, Middle},
        {End, Middle},    {Start, Start}, {Middle, Start}, {End, Start}, {All, End},      {All, Middle},
        {All, Start},     {Start, All},   {Middle, All},   {End, All},   {All, All}};
    if (dock == Dock::None) return;
    const auto [x, y] = places[size_t(dock)];
    const auto anchor = [](Place place, float all) {
        return place == All ? all : place == Start ? 0 : place == End ? 1 : 0.5f;
    };
    _anchorMin = {anchor(x, 0), anchor(y, 0)};
    _anchorMax = {anchor(x, 1), anchor(y, 1)};
    _pivot = {anchor(x, 0.5f), anchor(y, 0.5f)};
    _position = {};
    if (x == All) _width = 0;
    if (y == All) _height = 0;
    Update(true);
}

void RectTransform::ApplyDock() {
    if (_dock == Dock::None) return;
    // Keep a position or size that the file sets in addition to the dock, but not those of its template, as
    // they were for a different place.
    const Vector2 position = _position, offset = SizeOffset();
    const Vector2 lastPosition = _lastPosition, lastOffset = _lastOffset;
    SetDock(std::exchange(_dock, Dock::None));
    if (position != lastPosition) _position = position;
    if (offset.x != lastOffset.x) _width = offset.x;
    if (offset.y != lastOffset.y) _height = offset.y;
}

void RectTransform::ApplyMargins() {
    const auto apply = [](float start, float end, float low, float high, float pivot, float& position,
                          float& length) {
        if (low != high) {
            length -= start + end;
            position += start * (1 - pivot) - end * pivot;
        } else {
            position += low == 0 ? start : low == 1 ? -end : start - end;
        }
    };
    apply(_margins.x, _margins.z, _anchorMin.x, _anchorMax.x, _pivot.x, _position.x, _width);
    apply(_margins.y, _margins.w, _anchorMin.y, _anchorMax.y, _pivot.y, _position.y, _height);
    _margins = {};
}

// --- The resulting size and place ---

void RectTransform::SetSize(Vector2 size) {
    SetSizeOffset(size - Vector2::Scale(_anchorMax - _anchorMin, ParentSize()));
}

Vector2 RectTransform::ParentSize() const {
    const Ref<Transform> parent = Parent();
    RectTransform* const rectangle = parent.IsEmpty() ? nullptr : parent->AsRectangle();
    return rectangle ? rectangle->_size : Vector2::Zero;
}

Vector2 RectTransform::AnchorPoint() const {
    const Ref<Transform> parent = Parent();
    RectTransform* const rectangle = parent.IsEmpty() ? nullptr : parent->AsRectangle();
    if (!rectangle) return {};
    const Vector2 part = _anchorMin + Vector2::Scale(_anchorMax - _anchorMin, _pivot) - rectangle->_pivot;
    return Vector2::Scale(part, rectangle->_size);
}

void RectTransform::Update(bool pivotMoved) {
    ApplyDock();
    ApplyMargins();
    const Vector2 size = Vector2::Scale(_anchorMax - _anchorMin, ParentSize()) + SizeOffset();
    const Vector2 position = AnchorPoint() + _position;
    const bool isResized = size != _size;
    _size = size;
    _lastPosition = _position;
    _lastOffset = SizeOffset();
    // A new size counts as a move, because it changes what is drawn.
    if (isResized || pivotMoved || position.x != LocalPosition().x || position.y != LocalPosition().y) {
        Place({position.x, position.y, LocalPosition().z});
    }
    if (!isResized && !pivotMoved) return;
    for (Transform* child : ChildList()) {
        if (RectTransform* const rectangle = child->AsRectangle()) rectangle->Update();
    }
}

void RectTransform::WhenFieldsSet() {
    Update(true);
}
void RectTransform::WhenPositionSet() {
    _position = Vector2{LocalPosition().x, LocalPosition().y} - AnchorPoint();
}
void RectTransform::WhenParentChanged(bool keepsWorldPose) {
    if (keepsWorldPose) {
        SetSize(_size);
    } else {
        Update();
    }
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    const Rect rect = LocalRect();
    const Matrix4& matrix = LocalToWorld();
    const auto corner = [&](float x, float y) { return matrix.TransformPoint({x, y, 0}); };
    return {corner(rect.x, rect.y), corner(rect.x, rect.y + rect.height),
            corner(rect.x + rect.width, rect.y + rect.height), corner(rect.x + rect.width, rect.y)};
}

Rect RectTransform::ScreenRect() const {
    const auto corners = WorldCorners();
    Vector2 min{corners[0].x, corners[0].y}, max = min;
    for (const Vector3& corner : corners) {
        min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
        max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
    }
    return Rect::FromCorners(min, max);
}

// --- Points ---

bool RectTransform::Contains(Vector2 screenPoint) const {
    const auto point = ProjectToLocal(screenPoint);
    return point && LocalRect().Contains(*point);
}

std::optional<Vector3> RectTransform::Project(Vector2 screenPoint) const {
    const Vector3 normal = Forward();
    if (std::abs(normal.z) < 0.0001f) return std::nullopt;
    const Vector3 origin = Position();
    const Vector3 point{screenPoint.x, screenPoint.y, origin.z};
    return point + Vector3::Forward * (Vector3::Dot(origin - point, normal) / normal.z);
}

std::optional<Vector2> RectTransform::ProjectToLocal(Vector2 screenPoint) const {
    const auto point = Project(screenPoint);
    if (!point) return std::nullopt;
    const Vector3 scale = WorldScale();
    if (scale.x == 0 || scale.y == 0) return std::nullopt;
    const Vector3 local = DirectionToLocal(*point - Position());
    return Vector2{local.x / scale.x, local.y / scale.y};
}

Vector2 RectTransform::PointFrom(const RectTransform& other, Vector2 point) const {
    const Vector3 local = PointToLocal(other.PointToWorld({point.x, point.y, 0}));
    return {local.x, local.y};
}

Ref<Canvas> RectTransform::GetCanvas() const {
    return GetObject()->FindInAncestors<Canvas>();
}

RectTransform& RectangleOf(const Component& component) {
    if (RectTransform* const rectangle = component.GetTransform()->AsRectangle()) return *rectangle;
    throw MissingComponentError("'" + component.Name() + "' needs a rectangle for its " +
                                component.GetType().Name() + ": create it below a canvas");
}

}  // namespace Engine
