#include "tarnwick/main/profile/PlayerStatsView.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(PlayerStatsView, _playerGeneralStatsView, _weaponsStatsView)

void PlayerStatsView::Show(const PlayerRef& player, const Store& store) {
    _playerGeneralStatsView->Show(player, store);
    _weaponsStatsView->Show(store);
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
