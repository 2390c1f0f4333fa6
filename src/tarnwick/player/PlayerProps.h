#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game {

/// The match's values in each player's table of properties, which all players of the room see.
///
/// Reads use this client's copy. They return a default for absent values, for values of a different type
/// (players can write anything into their own tables) and for a null player. Writes are sent immediately, one
/// property each. Counters have one writer: the player whom they belong to, or the master client for the MVP
/// count. Damage is different: each client records it for itself, and nothing is sent.
class PlayerProps {
  public:
    using InventoryItemId = Main::Inventory::InventoryItemId;

    // --- Keys ---

    /// Also the key of the team in the room's records of wins.
    static constexpr const char* TeamKey = "team";
    static constexpr const char* KillsKey = "kills";
    static constexpr const char* DeathsKey = "deaths";
    static constexpr const char* AssistsKey = "assists";
    static constexpr const char* RoundKillsKey = "roundKills";
    static constexpr const char* RoundAssistsKey = "roundAssists";
    static constexpr const char* MoneyKey = "money";
    static constexpr const char* MvpCountKey = Realtime::Player::MvpCountKey;
    static constexpr const char* ScoreKey = "score";
    static constexpr const char* PingKey = "ping";
    static constexpr const char* BadgeKey = "badge";
    static constexpr const char* UidKey = "uid";
    static constexpr const char* AvatarKey = "avatar";
    static constexpr const char* SimulatedKey = "simulated";
    static constexpr const char* DamageKey = "damage";  // never sent

    // --- Teams ---

    static Team GetTeam(const RoomPlayer& player);
    /// Sends nothing if the player is already in that team.
    static void SetTeam(const RoomPlayer& player, Team team);
    static bool HasTeam(const RoomPlayer& player) { return GetTeam(player) != Team::None; }
    static bool IsTr(const RoomPlayer& player) { return GetTeam(player) == Team::Tr; }
    static bool IsCt(const RoomPlayer& player) { return GetTeam(player) == Team::Ct; }

    /// Both filters keep the order of the given players.
    static RoomPlayers FilterByTeam(const RoomPlayers& players, Team team, bool excludesLocal);
    static RoomPlayers FilterWithTeam(const RoomPlayers& players);
    static int CountTr(const RoomPlayers& players);
    static int CountCt(const RoomPlayers& players);
    /// Whether nobody in that team is alive.
    static bool IsTeamEliminated(const RoomPlayers& players, Team team);
    /// Returns the players, the best first; equal ones keep their order.
    static RoomPlayers SortByRank(const RoomPlayers& players);

    // --- Counters: 0 if absent ---

    static int GetKills(const RoomPlayer& player);
    static void AddKill(const RoomPlayer& player);
    static void ResetKills(const RoomPlayer& player);
    static int GetDeaths(const RoomPlayer& player);
    static void AddDeath(const RoomPlayer& player);
    static void ResetDeaths(const RoomPlayer& player);
    static int GetAssists(const RoomPlayer& player);
    static void AddAssist(const RoomPlayer& player);
    static void ResetAssists(const RoomPlayer& player);
    static int GetRoundKills(const RoomPlayer& player);
    static void AddRoundKill(const RoomPlayer& player);
    static void ResetRoundKills(const RoomPlayer& player);
    static int GetRoundAssists(const RoomPlayer& player);
    static void AddRoundAssist(const RoomPlayer& player);
    static void ResetRoundAssists(const RoomPlayer& player);
    static int GetMoney(const RoomPlayer& player);
    static void SetMoney(const RoomPlayer& player, int amount);
    /// Does not limit the result.
    static void AddMoney(const RoomPlayer& player, int amount);
    static int GetMvpCount(const RoomPlayer& player);
    static void AddMvp(const RoomPlayer& player);
    static int GetScore(const RoomPlayer& player);
    static void AddScore(const RoomPlayer& player, int points);
    static void ResetScore(const RoomPlayer& player);

    // --- The player's identity, written once when the player enters the match ---

    static InventoryItemId GetBadgeId(const RoomPlayer& player);
    static void SetBadgeId(const RoomPlayer& player, InventoryItemId badgeId);
    static std::string GetUid(const RoomPlayer& player);
    static void SetUid(const RoomPlayer& player, const std::string& uid);
    /// Returns a JPEG of 96 × 96 pixels, or nullopt if the player has no picture.
    static std::optional<Bytes> GetAvatar(const RoomPlayer& player);
    static void SetAvatar(const RoomPlayer& player, const Bytes& jpeg);
    /// Whether the player's input comes from the input simulator.
    static bool IsSimulated(const RoomPlayer& player);
    static bool IsNotSimulated(const RoomPlayer& player) { return !IsSimulated(player); }
    static void SetSimulated(const RoomPlayer& player, bool isSimulated);

    // --- Round-trip time ---

    /// In milliseconds.
    static int GetPing(const RoomPlayer& player);
    /// Publishes the local player's round-trip time every 5 seconds; never ends by itself.
    static Routine UpdatePingRoutine();

    // --- Damage taken in the current life, by attacker; kept on this client and never sent ---

    static Realtime::TableRef GetDamageTable(const RoomPlayer& player);
    static void AddDamage(const RoomPlayer& victim, const RoomPlayer& attacker, int amount);
    static int GetDamage(const RoomPlayer& victim, const RoomPlayer& attacker);
    static void ClearDamage(const RoomPlayer& victim);
    /// Returns the player, other than killer and victim, who dealt at least `minimumDamage`; of several, the
    /// one who dealt the least. Null if there is none, or if that player has left.
    static RoomPlayer FindAssistant(const RoomPlayer& victim, const RoomPlayer& killer, int minimumDamage);

  private:
    static void Send(const RoomPlayer& player, const char* key, const Realtime::Value& value);
};

}  // namespace Vornhelm::Tarnwick::Game
