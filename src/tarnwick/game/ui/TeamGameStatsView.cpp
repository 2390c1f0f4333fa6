#include "tarnwick/game/ui/TeamGameStatsView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(TeamGameStatsView)

void TeamGameStatsView::SetCtScore(int score) {}
void TeamGameStatsView::SetTrScore(int score) {}
void TeamGameStatsView::SetTime(double seconds) {}
void TeamGameStatsView::SetTimeVisible(bool visible) {}
void TeamGameStatsView::SetCriticalTime(bool critical) {}
void TeamGameStatsView::SetBombTimerVisible(bool visible) {}
void TeamGameStatsView::Show() {}
void TeamGameStatsView::RefreshPlayers() {}
const std::vector<std::string>& TeamGameStatsView::PropertyKeys() const {
    static const std::vector<std::string> keys;
    return keys;
}
void TeamGameStatsView::OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) {}

}  // namespace Vornhelm::Tarnwick::Game
