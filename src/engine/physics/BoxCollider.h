#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

/// A box along the axes of its object. Unless a size is set, it encloses the mesh that the MeshFilter on its
/// object has when the box is first needed. Without a mesh, it is a cube of 1 m.
class BoxCollider : public Collider {
    REFLECTED(BoxCollider, Collider)

  public:
    Vector3 Center() const { return Box().center; }
    void SetCenter(const Vector3& center);
    Vector3 Size() const { return Box().Size(); }
    void SetSize(const Vector3& size);

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    Bounds Box() const;

    Vector3 _center;
    Vector3 _size;  // zero: not set
};

}  // namespace Engine
