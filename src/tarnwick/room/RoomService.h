#pragma once

#include "realtime/Client.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// The game's connection to the room service: one for the process. Its callbacks and calls run once a frame,
/// before the components do.
class RoomService {
  public:
    static Realtime::Client& Client();

    /// Objects by the name under which players instantiate them. Pools fill it; the match clears it.
    static OrderedMap<std::string, Ref<SceneObject>>& PrefabCache();
};

}  // namespace Vornhelm::Tarnwick
