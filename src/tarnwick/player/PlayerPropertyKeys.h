#pragma once

#include "realtime/RoomPlayer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// Typed access to what a player's table says about his character. Writes change this client's copy only.
class PlayerPropertyKeys {
  public:
    static constexpr const char* HealthKey = "health";

    /// The value under a key, or `otherwise` when there is none. Another type raises InvalidCastError.
    template <class T>
    static T Get(const Realtime::PlayerRef& player, const Realtime::Key& key, T otherwise) {
        return player->Properties()->Get<T>(key, std::move(otherwise));
    }

    static int32_t Health(const Realtime::PlayerRef& player) { return Get(player, HealthKey, 0); }
    /// A player without a health value counts as dead.
    static bool IsDead(const Realtime::PlayerRef& player) { return Health(player) <= 0; }
};

}  // namespace Vornhelm::Tarnwick::Player
