#pragma once

#include "tarnwick/main/profile/WeaponStatsView.h"
#include "tarnwick/profile/ProfileStatistics.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The weapons with which the player has killed most, as many as there are rows. Knives are left out.
class WeaponsStatsView : public View {
    REFLECTED(WeaponsStatsView, View)

  public:
    using Store = Tarnwick::Profile::ProfileStatistics::Store;

    using View::Show;
    void Show(const Store& store);

    /// All of them, most kills first; those with as many by their ids.
    static std::vector<WeaponStatsView::Entry> BuildEntries(const Store& store);

  private:
    std::vector<Ref<WeaponStatsView>> _weaponStatsViews;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
