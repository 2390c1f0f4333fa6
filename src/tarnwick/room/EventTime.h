#pragma once

namespace Vornhelm::Tarnwick {

/// On the room's clock, in seconds: when the change of the room was made that the callbacks hear of at this
/// moment; outside of one the present time. It may be long ago when the network was away.
double RoomEventTime();

}  // namespace Vornhelm::Tarnwick
