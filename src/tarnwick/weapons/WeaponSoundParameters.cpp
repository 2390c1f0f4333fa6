#include "tarnwick/weapons/WeaponSoundParameters.h"

namespace Vornhelm::Tarnwick::Inventory {
FIELDS(WeaponEventSound, _eventType, _fpsSoundEvent, _tpsSoundEvent)
FIELDS(WeaponSoundParameters, _eventSounds, _fpsDeploySoundEvent, _tpsDeploySoundEvent)
}  // namespace Vornhelm::Tarnwick::Inventory

namespace Vornhelm::Tarnwick::Inventory::Gun {
FIELDS(GunSoundParameters, _fpsShotEvent, _tpsShotEvent, _fpsScopeEvent, _tpsScopeEvent, _shellsEvent)
}  // namespace Vornhelm::Tarnwick::Inventory::Gun

namespace Vornhelm::Tarnwick::Inventory::Knife {
FIELDS(KnifeSoundParameters)
}  // namespace Vornhelm::Tarnwick::Inventory::Knife
