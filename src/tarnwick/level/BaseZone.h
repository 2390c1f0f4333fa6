#pragma once

#include "engine/math/Bounds.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Base of the boxes of a level in which something can be done. The object's position is the centre, its own
/// scale the size in metres, and it reaches 0.1 m below that; turning it does nothing. Moving it later does
/// not move the zone.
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
