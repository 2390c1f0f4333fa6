#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Player {

/// The state of a player's character in the player's table of properties: health, armour, protection, death.
///
/// None of it is sent. Each client computes it from the same calls in the same order and writes it into its
/// own copy of the table, where all code that reads properties finds it. Values that others send under these
/// keys are dropped. A null player reads as one without properties.
class PlayerPropertyKeys {
  public:
    static constexpr const char* HealthKey = "health";
    static constexpr const char* ArmorKey = "armor";
    static constexpr const char* HelmetKey = "helmet";
    static constexpr const char* UntouchableKey = "untouchable";
    static constexpr const char* UntouchableStartKey = "untouchableStart";
    static constexpr const char* UntouchableDurationKey = "untouchableDuration";
    static constexpr const char* DeathTimeKey = "deathTime";
    /// Never in the table: it only names the change when a player has died or respawned.
    static constexpr const char* DeadKey = "dead";

    /// Returns the value under a key, or `defaultValue` if there is none. A value of a different type counts
    /// as none: players can write anything into their own tables.
    template <class T>
    static T Get(const RoomPlayer& player, const Realtime::Key& key, T defaultValue) {
        if (!player) return defaultValue;
        const Realtime::Value& value = (*player->Properties())[key];
        return value.Is<T>() ? value.As<T>() : std::move(defaultValue);
    }

    static int32_t Health(const RoomPlayer& player) { return Get(player, HealthKey, 0); }
    /// Stores negative values as 0. Notifies all room callbacks of this client if the health has changed, and
    /// if the player has died or respawned.
    static void SetHealth(const RoomPlayer& player, int32_t health);
    /// A player without a health value counts as dead.
    static bool IsDead(const RoomPlayer& player) { return Health(player) < 1; }
    /// The server time of the last death from a hit, in seconds; 0 if there was none.
    static double DeathTime(const RoomPlayer& player) { return Get(player, DeathTimeKey, 0.0); }
    static void SetDeathTime(const RoomPlayer& player, double time);

    static int32_t Armor(const RoomPlayer& player) { return Get(player, ArmorKey, 0); }
    static constexpr int32_t MaxArmor = 100;
    /// Clamps the value to between 0 and MaxArmor.
    static void SetArmor(const RoomPlayer& player, int32_t armor);
    static bool HasHelmet(const RoomPlayer& player) { return Get(player, HelmetKey, false); }
    static void SetHelmet(const RoomPlayer& player, bool hasHelmet);

    // --- Spawn protection, during which hits do no damage ---

    /// Whether the protection is active at `time`, in seconds of server time.
    static bool IsUntouchableAt(const RoomPlayer& player, double time);
    static void SetUntouchable(const RoomPlayer& player, bool isUntouchable);
    static double UntouchableStart(const RoomPlayer& player) { return Get(player, UntouchableStartKey, 0.0); }
    static void SetUntouchableStart(const RoomPlayer& player, double time);
    static double UntouchableDuration(const RoomPlayer& player) {
        return Get(player, UntouchableDurationKey, 0.0);
    }
    static void SetUntouchableDuration(const RoomPlayer& player, double seconds);

    /// Removes everything from the player's table on all clients, no matter who has written it.
    static void ClearProperties(const RoomPlayer& player);
};

}  // namespace Vornhelm::Tarnwick::Player
