#include "tarnwick/game/ui/PersonalGameStatsView.h"

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(PersonalGameStatsView, _timerPanel, _timeText, _personalLeaderBoardView)

void PersonalGameStatsView::SetTime(double seconds) {
    _timeText->SetText(TimeFormat::MinutesSeconds(seconds));
}
void PersonalGameStatsView::SetTimeVisible(bool visible) {
    _timeText->SetShown(visible);
}
void PersonalGameStatsView::SetTimerVisible(bool visible) {
    _timerPanel->SetActive(visible);
}

void PersonalGameStatsView::RefreshLeaderBoard() {
    _personalLeaderBoardView->Refresh(_showScores, _markLeaders, _comparer.get());
}

void PersonalGameStatsView::Show() {
    View::Show();
    RefreshLeaderBoard();
}

const std::vector<std::string>& PersonalGameStatsView::PropertyKeys() const {
    static const std::vector<std::string> keys{PlayerProps::TeamKey, PlayerProps::ScoreKey,
                                               Player::PlayerPropertyKeys::DeadKey};
    return keys;
}
void PersonalGameStatsView::OnPlayerPropertiesChanged(const RoomPlayer& player,
                                                      const Realtime::Table& changes) {
    RefreshLeaderBoard();
}

}  // namespace Vornhelm::Tarnwick::Game
