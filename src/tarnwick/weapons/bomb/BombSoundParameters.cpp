#include "tarnwick/weapons/bomb/BombSoundParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombSoundParameters, _beepSoundEvent, _defusedEvent, _detonatedEvent)

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
