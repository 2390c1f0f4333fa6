#include "tarnwick/main/profile/ProfileStatistics.h"

#include "tarnwick/main/profile/ProfileManager.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Profile {

namespace Entry = ServiceProtocol::Profile;

namespace {

constexpr char kLevelStat[] = "level";
constexpr char kExperienceStat[] = "experience";

int ReadNumber(std::string_view entry) {
    return Skerrow::Instance()->Profile().GetValue(entry).ToInt32();
}

ProfileManager::Progress FindProgress() {
    return ProfileManager::Instance()->LevelUp({.level = 0, .experience = ReadNumber(Entry::Experience)});
}

}  // namespace

// --- The level ---

int ProfileStatistics::GetLevel(const Store&) {
    return FindProgress().level;
}

int ProfileStatistics::GetLevelExperience(const Store&) {
    return FindProgress().experience;
}

void ProfileStatistics::SetLevel(const Store& store, int level) {
    store->SetInt(kLevelStat, level);
}

void ProfileStatistics::SetExperience(const Store& store, int experience) {
    store->SetInt(kExperienceStat, experience);
}

}  // namespace Vornhelm::Tarnwick::Profile
