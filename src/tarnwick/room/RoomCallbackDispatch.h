#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/room/RoomCallbacks.h"

namespace Vornhelm::Tarnwick {

/// Hands the callbacks of the room service to those who asked for them.
class RoomCallbackDispatch {
  public:
    /// Owners add themselves and remove themselves when they are destroyed.
    static OrderedSet<Ref<RoomCallbacks>>& Targets();

    /// Calls the kind's operation on each present member; an error of one does not stop the others. A single
    /// parameter arrives as itself, several as a list. Game code may raise callbacks of its own this way.
    static void Dispatch(RoomCallbackKind kind, const Realtime::List& parameters);
};

}  // namespace Vornhelm::Tarnwick
