#include "engine/scene/Transform.h"

#include <algorithm>

#include "engine/scene/WorldData.h"

namespace Engine {

FIELDS(Transform, _localPosition, _localRotation, _localScale)

// --- Pose ---

void Transform::SetLocalPosition(const Vector3& position) {
    Place(position);
    WhenPositionSet();
}
void Transform::Place(const Vector3& position) {
    _localPosition = position;
    MarkMoved();
}
void Transform::SetLocalRotation(const Quaternion& rotation) {
    _localRotation = rotation;
    MarkMoved();
}
void Transform::SetLocalScale(const Vector3& scale) {
    _localScale = scale;
    MarkMoved();
}

void Transform::MarkMoved() {
    if (_object) Owner();
    // If this pose is outdated, so are all of those below it, and their watchers have already been notified.
    if (!_isPoseKnown) return;
    _isPoseKnown = false;
    NotifyWatchers();
    for (Transform* child : _children) child->MarkMoved();
}

void Transform::NotifyWatchers() {
    for (size_t i = 0; i < _watchers.size(); i++) _watchers[i]->OnPoseChanged();
}

const Transform::WorldPose& Transform::Pose() const {
    if (_isPoseKnown) return _pose;
    Owner();
    if (_parent) {
        const WorldPose& parent = _parent->Pose();
        _pose.position = parent.matrix.TransformPoint(_localPosition);
        _pose.rotation = (parent.rotation * _localRotation).Normalized();
        _pose.scale = Vector3::Scale(parent.scale, _localScale);
        _pose.matrix = parent.matrix * Matrix4::Transform(_localPosition, _localRotation, _localScale);
    } else {
        _pose.position = _localPosition;
        _pose.rotation = _localRotation;
        _pose.scale = _localScale;
        _pose.matrix = Matrix4::Transform(_localPosition, _localRotation, _localScale);
    }
    _isPoseKnown = true;
    return _pose;
}

Vector3 Transform::Position() const {
    return Pose().position;
}
Quaternion Transform::Rotation() const {
    return Pose().rotation;
}
Vector3 Transform::WorldScale() const {
    return Pose().scale;
}
const Matrix4& Transform::LocalToWorld() const {
    return Pose().matrix;
}

void Transform::SetPosition(const Vector3& position) {
    SetLocalPosition(_parent ? _parent->PointToLocal(position) : position);
}
void Transform::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::LookAt(const Vector3& point, const Vector3& up) {
    SetRotation(Quaternion::LookRotation(point - Position(), up));
}
void Transform::RotateInWorld(const Vector3& angles) {
    SetRotation(Quaternion::Euler(angles) * Rotation());
}

Vector3 Transform::PointToWorld(const Vector3& point) const {
    return LocalToWorld().TransformPoint(point);
}
Vector3 Transform::PointToLocal(const Vector3& point) const {
    return LocalToWorld().Inverse().TransformPoint(point);
}

// --- Hierarchy ---

std::vector<Transform*>& Transform::Siblings() const {
    if (_parent) return _parent->_children;
    const auto scene = _object->_scene.lock();
    return scene ? scene->_roots : _object->_world->templates;
}

void Transform::SetParent(const Ref<Transform>& parent, bool keepsWorldPose) {
    SceneObject& object = Owner();
    if (!parent && !parent.IsEmpty()) parent->Owner();  // throws, because the parent has been destroyed
    if (parent.Get() == _parent) return;
    if (parent && parent->IsChildOf(this)) {
        throw ArgumentError("'" + parent->Name() + "' is below '" + Name() + "' and cannot be its parent");
    }
    const WorldPose before = Pose();
    const auto scene = object.GetScene();

    std::erase(Siblings(), this);
    _parent = parent.Get();
    object._scene.reset();
    if (!_parent) object._scene = scene ? scene : object._world->active;
    Siblings().push_back(this);

    MarkMoved();
    if (keepsWorldPose) {
        SetPosition(before.position);
        SetRotation(before.rotation);
        if (_parent) {
            const Vector3 scale = _parent->WorldScale();
            const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
            SetLocalScale({divide(before.scale.x, scale.x), divide(before.scale.y, scale.y),
                           divide(before.scale.z, scale.z)});
        } else {
            SetLocalScale(before.scale);
        }
    }
    if (!_parent || !_parent->_object->_isMarked) object._world->Unmark(object);
    WhenParentChanged(keepsWorldPose);
    object._world->UpdateActive(object);
}

Ref<Transform> Transform::Root() const {
    Owner();
    const Transform* root = this;
    while (root->_parent) root = root->_parent;
    return const_cast<Transform*>(root);
}

bool Transform::IsChildOf(const Ref<Transform>& ancestor) const {
    Owner();
    for (const Transform* place = this; place; place = place->_parent) {
        if (place == ancestor.Get()) return true;
    }
    return false;
}

Ref<Transform> Transform::Child(int index) const {
    if (index < 0 || index >= ChildCount()) {
        throw IndexOutOfRangeError("'" + Name() + "' has " + std::to_string(ChildCount()) +
                                   " children, not " + std::to_string(index + 1));
    }
    return _children[size_t(index)];
}

Ref<Transform> Transform::FindChild(std::string_view name) const {
    Owner();
    for (Transform* child : _children) {
        if (child->_object->Name() == name) return child;
    }
    return nullptr;
}

std::vector<Ref<Transform>> Transform::Children() const {
    Owner();
    return {_children.begin(), _children.end()};
}

int Transform::SiblingIndex() const {
    Owner();
    const auto& siblings = Siblings();
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
    Owner();
    auto& siblings = Siblings();
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
}

void Transform::SetAsLastSibling() {
    SetSiblingIndex(int(Siblings().size()));
}

// --- Watchers ---

void Transform::AddWatcher(PoseWatcher* watcher) {
    Pose();  // watchers are only notified of changes to a known pose
    _watchers.push_back(watcher);
}
void Transform::RemoveWatcher(PoseWatcher* watcher) {
    std::erase(_watchers, watcher);
}

}  // namespace Engine
