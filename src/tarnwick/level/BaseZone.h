#pragma once

#include "engine/math/Bounds.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Base of a level's boxes in which players can do something. The object's position is the centre, and its
/// local scale is the size in metres; the zone extends 0.1 m below that. Rotation is ignored, and moving the
/// object later does not move the zone.
class BaseZone : public Component {
    REFLECTED(BaseZone, Component)

  public:
    const Engine::Bounds& Bounds() const { return _bounds; }
    bool Contains(const Vector3& point) const { return _bounds.Contains(point); }

  protected:
    BaseZone() = default;
    void WhenCreated() override;

  private:
    Engine::Bounds _bounds;
};

}  // namespace Vornhelm::Tarnwick
