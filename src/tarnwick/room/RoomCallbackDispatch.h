#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/room/RoomCallbacks.h"

namespace Vornhelm::Tarnwick {

/// Passes the callbacks of the room service to everybody who has registered for them.
class RoomCallbackDispatch {
  public:
    /// Components add themselves, and remove themselves when they are destroyed.
    static OrderedSet<Ref<RoomCallbacks>>& Targets();

    /// Calls the method for this kind on each target. An error in one does not stop the others. A single
    /// parameter is passed as it is, several as a list. Game code may raise callbacks this way, too.
    static void Dispatch(RoomCallbackKind kind, const Realtime::List& parameters);
};

}  // namespace Vornhelm::Tarnwick
