#include "tarnwick/profile/ProfileStatistics.h"

#include <algorithm>

#include "engine/runtime/Journal.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Profile {

namespace Entry = ServiceProtocol::Profile;

namespace {

constexpr char LevelStat[] = "level";
constexpr char ExperienceStat[] = "experience";
constexpr char CountStat[] = "count";

int ReadNumber(std::string_view entry) {
    return Skerrow::Instance()->Profile().GetValue(entry).ToInt32();
}

ProfileManager::Progress FindProgress() {
    return ProfileManager::Instance()->LevelUp({.level = 0, .experience = ReadNumber(Entry::Experience)});
}

/// Never more than 100.
float PercentOf(int part, int whole) {
    return whole < 1 ? 0 : std::min(float(part) / float(whole) * 100, 100.0f);
}

enum WeaponCounter { Shots, Hits, Kills };

int GetCounter(const ProfileStatistics::Store& store, Inventory::WeaponId weapon, WeaponCounter counter) {
    const std::vector<int> stats = ProfileStatistics::GetWeaponStats(store, weapon);
    if (stats.size() <= std::size_t(counter)) {
        throw IndexOutOfRangeError(Format("the profile has only {0} counters for {1}", stats.size(), weapon));
    }
    return stats[counter];
}

}  // namespace

// --- The level ---

int ProfileStatistics::GetLevel(const Store&) {
    return FindProgress().level;
}

int ProfileStatistics::GetLevelExperience(const Store&) {
    return FindProgress().experience;
}

// --- All matches ---

int ProfileStatistics::GetMatchesPlayed(const Store&) {
    return ReadNumber(Entry::Matches);
}
int ProfileStatistics::GetKills(const Store&) {
    return ReadNumber(Entry::Kills);
}
int ProfileStatistics::GetDeaths(const Store&) {
    return ReadNumber(Entry::Deaths);
}
int ProfileStatistics::GetAssists(const Store&) {
    return ReadNumber(Entry::Assists);
}
int ProfileStatistics::GetShots(const Store&) {
    return ReadNumber(Entry::Shots);
}
int ProfileStatistics::GetHits(const Store&) {
    return ReadNumber(Entry::Hits);
}
int ProfileStatistics::GetHeadshots(const Store&) {
    return ReadNumber(Entry::Headshots);
}

float ProfileStatistics::GetAccuracy(const Store& store) {
    return PercentOf(GetHits(store), GetShots(store));
}

float ProfileStatistics::GetHeadshotPercentage(const Store& store) {
    return PercentOf(GetHeadshots(store), GetKills(store));
}

float ProfileStatistics::GetKillDeathRatio(const Store& store) {
    const int deaths = GetDeaths(store);
    return deaths < 1 ? 0 : float(GetKills(store)) / float(deaths);
}

// --- One weapon ---

std::vector<int> ProfileStatistics::GetWeaponStats(const Store&, WeaponId weapon) {
    const Json value = Skerrow::Instance()->Profile().GetValue(Entry::Weapons);
    const JsonMap& weapons = value.AsMap();
    const std::string key = std::to_string(int(weapon));
    const Json* const found = weapons.Find(key);
    if (!found) {
        Journal::Info("the profile has no counters for weapon " + key);
        return {0, 0, 0, 0};
    }
    std::vector<int> stats;
    for (const Json& number : found->AsList()) stats.push_back(number.ToInt32());
    return stats;
}

int ProfileStatistics::GetWeaponShots(const Store& store, WeaponId weapon) {
    return GetCounter(store, weapon, Shots);
}
int ProfileStatistics::GetWeaponHits(const Store& store, WeaponId weapon) {
    return GetCounter(store, weapon, Hits);
}
int ProfileStatistics::GetWeaponKills(const Store& store, WeaponId weapon) {
    return GetCounter(store, weapon, Kills);
}
float ProfileStatistics::GetWeaponAccuracy(const Store& store, WeaponId weapon) {
    return PercentOf(GetWeaponHits(store, weapon), GetWeaponShots(store, weapon));
}

// --- The store ---

void ProfileStatistics::SetLevel(const Store& store, int level) {
    store->SetInt(LevelStat, level);
}
void ProfileStatistics::SetExperience(const Store& store, int experience) {
    store->SetInt(ExperienceStat, experience);
}

int ProfileStatistics::GetStat(const Store& store, std::string_view qualifier) {
    return store->GetInt(StatName(CountStat, qualifier));
}
void ProfileStatistics::IncrementStat(const Store& store, std::string_view qualifier) {
    store->IncrementStat(StatName(CountStat, qualifier));
}
void ProfileStatistics::AddStat(const Store& store, std::string_view qualifier, int amount) {
    store->SetInt(StatName(CountStat, qualifier), amount + GetStat(store, qualifier));
}

int ProfileStatistics::GetWeaponStat(const Store& store, std::string_view qualifier, WeaponId weapon) {
    return store->GetInt(WeaponStatName(CountStat, qualifier, weapon));
}
void ProfileStatistics::IncrementWeaponStat(const Store& store, std::string_view qualifier, WeaponId weapon) {
    store->IncrementStat(WeaponStatName(CountStat, qualifier, weapon));
}
void ProfileStatistics::AddWeaponStat(const Store& store, std::string_view qualifier, WeaponId weapon,
                                      int amount) {
    store->SetInt(WeaponStatName(CountStat, qualifier, weapon),
                  amount + GetWeaponStat(store, qualifier, weapon));
}

std::string ProfileStatistics::StatName(std::string_view base, std::string_view qualifier) {
    return Format("{0}_{1}", ToLower(qualifier), base);
}
std::string ProfileStatistics::WeaponStatName(std::string_view base, std::string_view qualifier,
                                              WeaponId weapon) {
    return Format("weapon_{0}_{1}_{2}", ToLower(qualifier), ToLower(EnumName(weapon)), base);
}

}  // namespace Vornhelm::Tarnwick::Profile
