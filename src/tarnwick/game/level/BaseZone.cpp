#include "tarnwick/game/level/BaseZone.h"

namespace Vornhelm::Tarnwick {

FIELDS(BaseZone)

void BaseZone::WhenCreated() {
    _bounds = Engine::Bounds::FromSize(GetTransform()->Position(), GetTransform()->LocalScale());
}

}  // namespace Vornhelm::Tarnwick
