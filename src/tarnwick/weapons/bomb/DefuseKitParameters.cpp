#include "tarnwick/weapons/bomb/DefuseKitParameters.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(DefuseKitParameters, _defuseDuration, _defuseDistance)

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
