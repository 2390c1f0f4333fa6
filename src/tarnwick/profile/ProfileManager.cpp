#include "tarnwick/profile/ProfileManager.h"

#include <algorithm>

#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/services/InventoryClient.h"
#include "tarnwick/backend/client/services/StatsService.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/profile/ProfileStatistics.h"

namespace Vornhelm::Tarnwick::Profile {

using Brannic::BrannicClient;
using Brannic::InventoryChange;
using Brannic::InventoryClient;
using Brannic::StatsService;
using Main::Inventory::InventoryExtension;
using Main::Inventory::InventoryItemId;
using Main::Inventory::InventoryItemState;
using Main::Inventory::InventoryManager;
using Main::Inventory::ItemCollection;

FIELDS(ProfileManager)

namespace {

constexpr char SettingsPath[] = "Settings/ProfileSettings";
constexpr char NumberFormat[] = "{0}";
/// Juno, a built-in player.
constexpr char JunoUid[] = "10000000";
constexpr char JunoNumberFormat[] = "#{0}";

InventoryItemId KindOf(const Brannic::InventoryItem& item) {
    return InventoryItemId(item.Definition()->Id);
}

}  // namespace

void ProfileManager::SetUp() {
    _settings = ResourceLoader::Load<ProfileSettings>(SettingsPath);
}

void ProfileManager::WhenDestroyed() {
    Singleton::WhenDestroyed();
    ResourceLoader::UnloadIfLoaded(_settings);
}

// --- Levels ---

int ProfileManager::GetLevel() const {
    return BrannicClient::IsInitialized() ? ProfileStatistics::GetLevel(StatsService::Instance()->Store())
                                          : 0;
}

int ProfileManager::GetExperience() const {
    return BrannicClient::IsInitialized()
               ? ProfileStatistics::GetLevelExperience(StatsService::Instance()->Store())
               : 0;
}

const LevelDefinition& ProfileManager::GetLevelDefinition(int level) const {
    return _settings->Levels().at(std::size_t(std::min(level, MaxLevel())));
}

std::string ProfileManager::GetLevelNumberText(const PlayerRef& player, int level) const {
    return Format(player->Uid() == JunoUid ? JunoNumberFormat : NumberFormat, level + 1);
}

ProfileManager::Progress ProfileManager::LevelUp(Progress progress) const {
    auto& [level, experience] = progress;
    while (experience >= GetLevelUpExperience(level)) experience -= GetLevelUpExperience(level++);
    level = std::min(level, MaxLevel());
    return progress;
}

void ProfileManager::AddExperience(int gained) {
    if (!BrannicClient::IsInitialized()) return;
    const auto [level, experience] = LevelUp({.level = GetLevel(), .experience = gained + GetExperience()});
    const auto store = StatsService::Instance()->Store();
    ProfileStatistics::SetExperience(store, experience);
    ProfileStatistics::SetLevel(store, level);
}

// --- Veteran medals ---

bool ProfileManager::IsVeteranMedal(const Brannic::InventoryItem& item) {
    return InventoryExtension::GetCollection(*item.Definition()) == ItemCollection::Veteran2018;
}

ProfileManager::ItemRef ProfileManager::FindVeteranMedal() {
    const auto items = InventoryManager::Instance()->GetItems();
    const auto found = std::ranges::find_if(items, [](const ItemRef& item) { return IsVeteranMedal(*item); });
    return found == items.end() ? nullptr : *found;
}

bool ProfileManager::CanGetVeteranMedal() const {
    if (!IsMaxLevel()) return false;
    const ItemRef medal = FindVeteranMedal();
    return !medal || KindOf(*medal) != InventoryItemId::MedalVeteran2018Platinum;
}

std::string ProfileManager::GetVeteranExchangeId(const ItemRef& medal) {
    if (!medal) return "veteran1";
    switch (KindOf(*medal)) {
        case InventoryItemId::MedalVeteran2018Bronze:
            return "veteran2";
        case InventoryItemId::MedalVeteran2018Silver:
            return "veteran3";
        case InventoryItemId::MedalVeteran2018Gold:
            return "veteran4";
        default:
            throw Error(Format("no veteran medal comes after item {0}", medal->Definition()->Id));
    }
}

Task<InventoryChange> ProfileManager::ExchangeVeteranMedal() {
    const ItemRef medal = FindVeteranMedal();
    std::vector<std::int32_t> items;
    if (medal) items.push_back(medal->Id());
    return InventoryClient::Instance()->ExchangeItemsAsync(GetVeteranExchangeId(medal), {}, std::move(items));
}

Task<> ProfileManager::GetVeteranMedalAsync() {
    if (!CanGetVeteranMedal()) throw InvalidOperationError();
    const InventoryChange change = co_await ExchangeVeteranMedal();

    const auto statistics = StatsService::Instance();
    ProfileStatistics::SetLevel(statistics->Store(), 0);
    ProfileStatistics::SetExperience(statistics->Store(), 0);
    co_await statistics->StoreStatsAsync();

    if (!change.HasItems()) throw IndexOutOfRangeError("the exchange returned no medal");
    const ItemRef& medal = change.Items.front();
    medal->SetFlags(InventoryItemState::Equipped);
    co_await InventoryManager::Instance()->ApplyItem(medal, true);
}

}  // namespace Vornhelm::Tarnwick::Profile
