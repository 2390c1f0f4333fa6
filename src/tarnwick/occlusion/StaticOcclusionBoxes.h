#pragma once

#include "engine/math/Bounds.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

/// A box in the level, with the position of its object and the object's scale as its size. The object's
/// rotation is ignored.
class StaticOcclusionBox : public Component {
    REFLECTED(StaticOcclusionBox, Component)

  public:
    void ComputeBounds() {
        _bounds = Engine::Bounds::FromSize(GetTransform()->Position(), GetTransform()->LocalScale());
    }
    const Engine::Bounds& Bounds() const { return _bounds; }

  private:
    Engine::Bounds _bounds;
};

/// All boxes of one kind on an object and below it.
template <class Box>
class StaticOcclusionBoxes {
  public:
    void Collect(const Ref<SceneObject>& object) {
        _boxes = object->FindAllInDescendants<Box>();
        for (const Ref<Box>& box : _boxes) box->ComputeBounds();
    }
    /// Returns the index of the first box that contains the point, or nullopt if there is none. A point on a
    /// face is inside.
    std::optional<size_t> Find(const Vector3& point) const {
        for (size_t i = 0; i < _boxes.size(); i++) {
            if (IsInBox(point, i)) return i;
        }
        return std::nullopt;
    }
    bool IsInBox(const Vector3& point, size_t index) const {
        return index < _boxes.size() && _boxes[index]->Bounds().Contains(point);
    }

  private:
    std::vector<Ref<Box>> _boxes;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
