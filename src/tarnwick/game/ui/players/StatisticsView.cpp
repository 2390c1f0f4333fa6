#include "tarnwick/game/ui/players/StatisticsView.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(StatisticsView)

void StatisticsView::SetGameModeAndLevel(const std::string& modeName, const std::string& levelName) {}
void StatisticsView::SetScoresActive(bool active) {}
void StatisticsView::SetHeader(const std::string& text) {}
void StatisticsView::SetCtScore(int score) {}
void StatisticsView::SetTrScore(int score) {}
void StatisticsView::Show() {}
void StatisticsView::Hide() {}
const std::vector<std::string>& StatisticsView::PropertyKeys() const {
    static const std::vector<std::string> keys;
    return keys;
}
void StatisticsView::RefreshAll() {}
void StatisticsView::OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) {}
void StatisticsView::SetPlayers(const RoomPlayers& players) {}
void StatisticsView::ShowCtWin(const std::string& text) {}
void StatisticsView::ShowTrWin(const std::string& text) {}

}  // namespace Vornhelm::Tarnwick::Game::UI
