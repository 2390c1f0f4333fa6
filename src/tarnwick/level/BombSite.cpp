#include "tarnwick/level/BombSite.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombSite, _type)

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
