#include "tarnwick/player/movement/Trigger.h"

namespace Vornhelm::Tarnwick::Player::Movement {

FIELDS(Trigger)

// Not built yet: it feels nothing.

}  // namespace Vornhelm::Tarnwick::Player::Movement
