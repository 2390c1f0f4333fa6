#pragma once

#include "tarnwick/main/profile/WeaponStatsView.h"
#include "tarnwick/profile/ProfileStatistics.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The weapons with which the player has the most kills, as many as there are rows. Knives are left out.
class WeaponsStatsView : public View {
    REFLECTED(WeaponsStatsView, View)

  public:
    using Store = Tarnwick::Profile::ProfileStatistics::Store;

    using View::Show;
    void Show(const Store& store);

    /// Returns all weapons but knives, those with the most kills first, then by id.
    static std::vector<WeaponStatsView::Entry> BuildEntries(const Store& store);

  private:
    std::vector<Ref<WeaponStatsView>> _weaponStatsViews;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
