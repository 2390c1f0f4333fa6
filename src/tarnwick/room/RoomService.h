#pragma once

#include "realtime/Client.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick {

/// The game's connection to the room service: one for the process. Its callbacks and calls run once a frame,
/// before the components do.
class RoomService {
  public:
    static Realtime::Client& Client();

    /// The room that the player is in. InvalidOperationError when he is in none, also while his connection is
    /// away and he may still come back.
    static const Realtime::Room& CurrentRoom();
    /// Its players in the order of joining, inactive ones included; nobody outside of rooms.
    static const RoomPlayers& Players();

    /// Keys of player properties that each client counts for itself: what others send under them is dropped.
    /// Known before the first connection; true, so that a constant can add them.
    static bool AddUnsentKeys(const std::vector<Realtime::Key>& keys);

    /// Objects by the name under which players instantiate them. Pools fill it; the match clears it.
    static OrderedMap<std::string, Ref<SceneObject>>& PrefabCache();
};

}  // namespace Vornhelm::Tarnwick
