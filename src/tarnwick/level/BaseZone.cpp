#include "tarnwick/level/BaseZone.h"

namespace Vornhelm::Tarnwick {

FIELDS(BaseZone)

void BaseZone::WhenCreated() {
    // Zones are modelled to begin at their floor, and players who stand there may sink in slightly.
    constexpr float below = 0.1f;
    const auto box = Engine::Bounds::FromSize(GetTransform()->Position(), GetTransform()->LocalScale());
    _bounds = Engine::Bounds::FromCorners(box.Min() + Vector3::Down * below, box.Max());
}

}  // namespace Vornhelm::Tarnwick
