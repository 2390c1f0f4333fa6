#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

/// A box along the axes of its object. Until a size is set it holds what the MeshFilter on its object shows
/// at the time when it is first needed; without one it is 1 m wide.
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
