#include "tarnwick/controls/ShootArea.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ShootArea)

}  // namespace Vornhelm::Tarnwick::Controls
