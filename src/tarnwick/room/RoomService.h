#pragma once

#include "realtime/Client.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick {

/// The game's connection to the room service; there is one per world. Its callbacks and calls run once per
/// frame, before the components' `EachFrame`.
class RoomService {
  public:
    static Realtime::Client& Client();

    /// The room that the player is in. Throws InvalidOperationError if there is none, and while the player is
    /// disconnected but may still return.
    static const Realtime::Room& CurrentRoom();
    /// The room's players in the order of joining, including inactive ones. Empty outside of rooms, and while
    /// the player is disconnected.
    static const RoomPlayers& Players();

    /// Adds keys of player properties that each client computes for itself: values that others send for them
    /// are ignored. Must be called before the first use of `Client`. Returns true, so that it can initialise
    /// a constant.
    static bool AddUnsentKeys(const std::vector<Realtime::Key>& keys);

    /// Objects by the name under which players instantiate them. Pools fill this table, and the match clears
    /// it.
    static OrderedMap<std::string, Ref<SceneObject>>& PrefabCache();
};

}  // namespace Vornhelm::Tarnwick
