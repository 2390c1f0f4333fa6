#pragma once

#include "engine/math/Matrix4.h"
#include "engine/scene/Component.h"

namespace Engine {

class RectTransform;

/// Is told when an object, or anything above it, was moved. Colliders and renderers follow that way.
class PoseWatcher {
  public:
    virtual ~PoseWatcher() = default;
    /// The pose has changed since it was last read; called once until it is read again.
    virtual void OnPoseChanged() = 0;
};

/// An object's place: its pose, its parent and its children. Every object has exactly one.
/// A value that is written can be read back in the same call, through all children.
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
    /// Exact as long as no parent is both turned and scaled unevenly.
    Vector3 WorldScale() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetEulerAngles(const Vector3& angles) { SetRotation(Quaternion::Euler(angles)); }

    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Right() const { return Rotation() * Vector3::Right; }

    void LookAt(const Vector3& point, const Vector3& up = Vector3::Up);
    /// Turns about the world's axes.
    void RotateInWorld(const Vector3& angles);

    // --- Between local and world ---

    const Matrix4& LocalToWorld() const;
    Vector3 PointToWorld(const Vector3& point) const;
    Vector3 PointToLocal(const Vector3& point) const;
    /// Directions are turned, not scaled.
    Vector3 DirectionToWorld(const Vector3& direction) const { return Rotation() * direction; }
    Vector3 DirectionToLocal(const Vector3& direction) const { return Rotation().Inverse() * direction; }

    // --- Hierarchy ---

    Ref<Transform> Parent() const { return _parent; }
    /// Keeps the pose in the world, or else the local values. The last child from then on.
    void SetParent(const Ref<Transform>& parent, bool keepsWorldPose = true);
    Ref<Transform> Root() const;
    bool IsChildOf(const Ref<Transform>& ancestor) const;

    int ChildCount() const { return int(_children.size()); }
    /// IndexOutOfRangeError when there is no such child.
    Ref<Transform> Child(int index) const;
    /// A direct child; empty when there is none.
    Ref<Transform> FindChild(std::string_view name) const;
    std::vector<Ref<Transform>> Children() const;

    /// Its place among its parent's children, or among the roots of its scene. Setting it gives the final
    /// index.
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    /// Itself, if it is a rectangle on a canvas; else null.
    virtual RectTransform* AsRectangle() { return nullptr; }

    // --- Followers; a watcher takes itself out before it ends ---

    void AddWatcher(PoseWatcher* watcher);
    void RemoveWatcher(PoseWatcher* watcher);

    /// Stored fields were written from outside, by a file or a copy: derives the rest from them.
    virtual void WhenFieldsSet() { MarkMoved(); }

  protected:
    /// The local values changed: what was derived from them, here and below, is out of date.
    void MarkMoved();
    /// It has another parent now, or none; `keepsWorldPose` as in SetParent.
    virtual void WhenParentChanged(bool keepsWorldPose) {}
    /// Somebody wrote the local position.
    virtual void WhenPositionSet() {}

    /// Moves without WhenPositionSet, for classes that derive the position from something else.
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
