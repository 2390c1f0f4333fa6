#pragma once

#include "engine/math/Matrix4.h"
#include "engine/scene/Component.h"

namespace Engine {

class RectTransform;

/// Notified when an object or one of its ancestors moves, and when the object's layer changes. Colliders,
/// bodies and canvas graphics use this to follow it.
class PoseWatcher {
  public:
    virtual ~PoseWatcher() = default;
    /// Called each time the layer has changed. Called once when the pose has changed, and then not again
    /// until the pose has been read.
    virtual void OnPoseChanged() = 0;
};

/// An object's place: its pose, its parent and its children. Every object has exactly one. Changes are
/// visible immediately, on the object and on everything below it.
class Transform : public Component {
    REFLECTED(Transform, Component)

  public:
    // --- Pose relative to the parent ---

    const Vector3& LocalPosition() const { return _localPosition; }
    const Quaternion& LocalRotation() const { return _localRotation; }
    const Vector3& LocalScale() const { return _localScale; }
    Vector3 LocalEulerAngles() const { return _localRotation.EulerAngles(); }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    void SetLocalEulerAngles(const Vector3& angles) { SetLocalRotation(Quaternion::Euler(angles)); }

    // --- Pose in the world ---

    Vector3 Position() const;
    Quaternion Rotation() const;
    /// Exact unless the object is rotated relative to an ancestor that is scaled non-uniformly.
    Vector3 WorldScale() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetEulerAngles(const Vector3& angles) { SetRotation(Quaternion::Euler(angles)); }

    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Right() const { return Rotation() * Vector3::Right; }

    void LookAt(const Vector3& point, const Vector3& up = Vector3::Up);
    /// Rotates about the world's axes.
    void RotateInWorld(const Vector3& angles);

    // --- Between local and world ---

    const Matrix4& LocalToWorld() const;
    Vector3 PointToWorld(const Vector3& point) const;
    Vector3 PointToLocal(const Vector3& point) const;
    /// Directions are rotated, not scaled.
    Vector3 DirectionToWorld(const Vector3& direction) const { return Rotation() * direction; }
    Vector3 DirectionToLocal(const Vector3& direction) const { return Rotation().Inverse() * direction; }

    // --- Hierarchy ---

    Ref<Transform> Parent() const { return _parent; }
    /// Makes this the last child of `parent`. Does nothing if that is already its parent. Keeps either the
    /// world pose or the local values.
    void SetParent(const Ref<Transform>& parent, bool keepsWorldPose = true);
    Ref<Transform> Root() const;
    /// Whether this is `ancestor` itself or anywhere below it.
    bool IsChildOf(const Ref<Transform>& ancestor) const;

    int ChildCount() const { return int(_children.size()); }
    /// Throws IndexOutOfRangeError if there is no such child.
    Ref<Transform> Child(int index) const;
    /// Returns the direct child with this name, or an empty reference.
    Ref<Transform> FindChild(std::string_view name) const;
    std::vector<Ref<Transform>> Children() const;

    /// The index among the parent's children, or among the roots of the scene. SetSiblingIndex takes the
    /// final index.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    /// Returns itself if it is a RectTransform, otherwise null.
    virtual RectTransform* AsRectangle() { return nullptr; }

    // --- Notifications; each watcher must remove itself before it is destroyed ---

    void AddWatcher(PoseWatcher* watcher);
    void RemoveWatcher(PoseWatcher* watcher);

    /// Called when a file or a copy has written the stored fields. Derives everything else from them.
    virtual void WhenFieldsSet() { MarkMoved(); }

  protected:
    /// Marks everything derived from the local values, here and below, as outdated.
    void MarkMoved();
    /// Called when the parent has changed or been removed; `keepsWorldPose` as in SetParent.
    virtual void WhenParentChanged(bool keepsWorldPose) {}
    /// Called when the local position has been set.
    virtual void WhenPositionSet() {}

    /// Moves without calling WhenPositionSet, for classes that derive the position from something else.
    void Place(const Vector3& position);
    const std::vector<Transform*>& ChildList() const { return _children; }

  private:
    friend class World;
    friend class SceneObject;
    friend class ObjectCopier;
    friend struct WorldData;

    struct WorldPose {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1, 1, 1};
        Matrix4 matrix;
    };
    const WorldPose& Pose() const;
    std::vector<Transform*>& Siblings() const;
    void NotifyWatchers();

    Vector3 _localPosition;
    Quaternion _localRotation;
    Vector3 _localScale{1, 1, 1};

    Transform* _parent = nullptr;
    std::vector<Transform*> _children;
    std::vector<PoseWatcher*> _watchers;
    mutable WorldPose _pose;
    mutable bool _isPoseKnown = false;
};

}  // namespace Engine
