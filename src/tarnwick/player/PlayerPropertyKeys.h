#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Player {

/// What a player's table of properties says about his character: health, armour, protection, death.
///
/// None of it is sent. Each client works it out from the same calls in the same order and writes it into its
/// own copy of the table, where all readers of properties find it; what others send under these keys is
/// dropped. Nobody (an empty player) reads as a player without properties.
class PlayerPropertyKeys {
  public:
    static constexpr const char* HealthKey = "health";
    static constexpr const char* ArmorKey = "armor";
    static constexpr const char* HelmetKey = "helmet";
    static constexpr const char* UntouchableKey = "untouchable";
    static constexpr const char* UntouchableStartKey = "untouchableStart";
    static constexpr const char* UntouchableDurationKey = "untouchableDuration";
    static constexpr const char* DeathTimeKey = "deathTime";
    /// Never stands in the table: it only names the change when a player has died or lives again.
    static constexpr const char* DeadKey = "dead";

    /// The value under a key, or `otherwise` when there is none. A value of another type counts as none:
    /// players write what they like into their own tables.
    template <class T>
    static T Get(const RoomPlayer& player, const Realtime::Key& key, T otherwise) {
        if (!player) return otherwise;
        const Realtime::Value& value = (*player->Properties())[key];
        return value.Is<T>() ? value.As<T>() : std::move(otherwise);
    }

    static int32_t Health(const RoomPlayer& player) { return Get(player, HealthKey, 0); }
    /// Below 0 counts as 0. Tells all room callbacks of this client when health or life has changed.
    static void SetHealth(const RoomPlayer& player, int32_t health);
    /// A player without a health value counts as dead.
    static bool IsDead(const RoomPlayer& player) { return Health(player) < 1; }
    /// In seconds of the server's time; 0 when he has not died yet.
    static double DeathTime(const RoomPlayer& player) { return Get(player, DeathTimeKey, 0.0); }
    static void SetDeathTime(const RoomPlayer& player, double time);

    static int32_t Armor(const RoomPlayer& player) { return Get(player, ArmorKey, 0); }
    static constexpr int32_t MostArmor = 100;
    /// Kept within 0 and that.
    static void SetArmor(const RoomPlayer& player, int32_t armor);
    static bool HasHelmet(const RoomPlayer& player) { return Get(player, HelmetKey, false); }
    static void SetHelmet(const RoomPlayer& player, bool hasHelmet);

    // --- The time after a spawn in which nothing hurts him ---

    /// Whether that time is running at a moment of the server's time, in seconds.
    static bool IsUntouchableAt(const RoomPlayer& player, double time);
    static void SetUntouchable(const RoomPlayer& player, bool isUntouchable);
    static double UntouchableStart(const RoomPlayer& player) { return Get(player, UntouchableStartKey, 0.0); }
    static void SetUntouchableStart(const RoomPlayer& player, double time);
    static double UntouchableDuration(const RoomPlayer& player) {
        return Get(player, UntouchableDurationKey, 0.0);
    }
    static void SetUntouchableDuration(const RoomPlayer& player, double seconds);

    /// Removes all that his table holds, on all clients, whoever has written it.
    static void ClearProperties(const RoomPlayer& player);
};

}  // namespace Vornhelm::Tarnwick::Player
