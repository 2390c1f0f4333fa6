#include "tarnwick/main/profile/WeaponsStatsView.h"

#include "engine/runtime/Sort.h"
#include "tarnwick/weapons/KnifeParameters.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Main::Profile {

using Tarnwick::Inventory::KnifeParameters;
using Tarnwick::Inventory::WeaponResources;
using Tarnwick::Profile::ProfileStatistics;

FIELDS(WeaponsStatsView, _weaponStatsViews)

void WeaponsStatsView::Show(const Store& store) {
    for (const Ref<WeaponStatsView>& row : _weaponStatsViews) row->Hide();
    const auto entries = BuildEntries(store);
    for (std::size_t i = 0; i < entries.size() && i < _weaponStatsViews.size(); i++) {
        _weaponStatsViews[i]->Show(int(i), entries[i]);
    }
}

std::vector<WeaponStatsView::Entry> WeaponsStatsView::BuildEntries(const Store& store) {
    std::vector<WeaponStatsView::Entry> entries;
    for (const auto& parameters : WeaponResources::LoadAllParameters()) {
        if (parameters.As<KnifeParameters>()) continue;
        entries.emplace_back(parameters, ProfileStatistics::GetWeaponKills(store, parameters->Id()),
                             ProfileStatistics::GetWeaponAccuracy(store, parameters->Id()));
    }
    Sort(entries, [](const auto& a, const auto& b) { return Compare(b.Kills(), a.Kills()); });
    return entries;
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
