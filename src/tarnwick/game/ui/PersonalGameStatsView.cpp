#include "tarnwick/game/ui/PersonalGameStatsView.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PersonalGameStatsView)

void PersonalGameStatsView::SetTime(double seconds) {}
void PersonalGameStatsView::SetTimeVisible(bool visible) {}
void PersonalGameStatsView::SetTimerVisible(bool visible) {}
void PersonalGameStatsView::RefreshLeaderBoard() {}
void PersonalGameStatsView::Show() {}
const std::vector<std::string>& PersonalGameStatsView::PropertyKeys() const {
    static const std::vector<std::string> keys;
    return keys;
}
void PersonalGameStatsView::OnPlayerPropertiesChanged(const RoomPlayer& player,
                                                      const Realtime::Table& changes) {}

}  // namespace Vornhelm::Tarnwick::Game
