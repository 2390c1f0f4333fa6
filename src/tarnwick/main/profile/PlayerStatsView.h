#pragma once

#include "tarnwick/main/profile/PlayerGeneralStatsView.h"
#include "tarnwick/main/profile/WeaponsStatsView.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// All statistics of a player.
class PlayerStatsView : public View {
    REFLECTED(PlayerStatsView, View)

  public:
    using PlayerRef = PlayerGeneralStatsView::PlayerRef;
    using Store = PlayerGeneralStatsView::Store;

    using View::Show;
    void Show(const PlayerRef& player, const Store& store);

  private:
    Ref<PlayerGeneralStatsView> _playerGeneralStatsView;
    Ref<WeaponsStatsView> _weaponsStatsView;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
