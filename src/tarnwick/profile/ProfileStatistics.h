#pragma once

#include <memory>

#include "tarnwick/backend/client/models/StatsStore.h"
#include "tarnwick/inventory/WeaponId.h"

namespace Vornhelm::Tarnwick::Profile {

/// The local player's counters. The functions of the last section use the backend's store. All others read
/// the profile from the player service, and ignore the store that they are given.
class ProfileStatistics {
  public:
    using Store = std::shared_ptr<Brannic::StatsStore>;
    using WeaponId = Inventory::WeaponId;

    // --- The level, from the profile ---

    static int GetLevel(const Store& store);
    /// The experience gathered within that level.
    static int GetLevelExperience(const Store& store);

    // --- All matches, from the profile ---

    static int GetMatchesPlayed(const Store& store);
    static int GetKills(const Store& store);
    static int GetDeaths(const Store& store);
    static int GetAssists(const Store& store);
    static int GetShots(const Store& store);
    static int GetHits(const Store& store);
    static int GetHeadshots(const Store& store);

    /// Hits in percent of the shots; 0 before the first shot.
    static float GetAccuracy(const Store& store);
    /// Kills by headshots in percent of all kills; 0 before the first kill.
    static float GetHeadshotPercentage(const Store& store);
    /// Kills per death; 0 before the first death.
    static float GetKillDeathRatio(const Store& store);

    // --- One weapon, from the profile. All counters are 0 for a weapon that it does not list. ---

    /// Shots, hits, kills and kills by headshots.
    static std::vector<int> GetWeaponStats(const Store& store, WeaponId weapon);
    static int GetWeaponShots(const Store& store, WeaponId weapon);
    static int GetWeaponHits(const Store& store, WeaponId weapon);
    static int GetWeaponKills(const Store& store, WeaponId weapon);
    static float GetWeaponAccuracy(const Store& store, WeaponId weapon);

    // --- The store. `qualifier` says what is counted, for example "Deathmatch". ---

    static void SetLevel(const Store& store, int level);
    static void SetExperience(const Store& store, int experience);

    static int GetStat(const Store& store, std::string_view qualifier);
    static void IncrementStat(const Store& store, std::string_view qualifier);
    static void AddStat(const Store& store, std::string_view qualifier, int amount);
    static int GetWeaponStat(const Store& store, std::string_view qualifier, WeaponId weapon);
    static void IncrementWeaponStat(const Store& store, std::string_view qualifier, WeaponId weapon);
    static void AddWeaponStat(const Store& store, std::string_view qualifier, WeaponId weapon, int amount);

    /// "deathmatch_count"
    static std::string StatName(std::string_view base, std::string_view qualifier);
    /// "weapon_deathmatch_akr12_count"
    static std::string WeaponStatName(std::string_view base, std::string_view qualifier, WeaponId weapon);
};

}  // namespace Vornhelm::Tarnwick::Profile
