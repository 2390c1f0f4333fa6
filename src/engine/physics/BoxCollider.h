#pragma once

#include "engine/physics/Collider.h"

namespace Engine {

/// A box along the axes of its object.
class BoxCollider : public Collider {
    REFLECTED(BoxCollider, Collider)

  public:
    const Vector3& Center() const { return _center; }
    void SetCenter(const Vector3& center);
    const Vector3& Size() const { return _size; }
    void SetSize(const Vector3& size);

  protected:
    std::unique_ptr<ColliderShape> MakeShape() const override;

  private:
    Vector3 _center;
    Vector3 _size{1, 1, 1};
};

}  // namespace Engine
