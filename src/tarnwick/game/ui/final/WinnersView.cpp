#include "tarnwick/game/ui/final/WinnersView.h"

namespace Vornhelm::Tarnwick::Game::UI::Winners {

FIELDS(WinnersView)

void WinnersView::ShowWinTeam(Team team, const RoomPlayer& mvp, const std::string& mvpText) {}
void WinnersView::ShowWinPlayers(const RoomPlayer& first, const RoomPlayer& second, const RoomPlayer& third) {
}
void WinnersView::Hide() {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Winners
