#include "tarnwick/game/ui/players/StatisticsView.h"

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(StatisticsView, _header, _ctScore, _trScore, _ctWinView, _trWinView, _ctPlayerStatistics,
       _trPlayerStatistics, _popupMenu)

void StatisticsView::WhenCreated() {
    _ctWinView->Hide();
    _trWinView->Hide();
}

// --- Set-up ---

void StatisticsView::SetGameModeAndLevel(const std::string& modeName, const std::string& levelName) {
    _isLive = true;
    _header->SetGameModeAndLevel(modeName, levelName);
}
void StatisticsView::SetStateIconProvider(const PlayerSprites& provider) {
    _ctPlayerStatistics->SetStateIconProvider(provider);
    _trPlayerStatistics->SetStateIconProvider(provider);
}
void StatisticsView::SetScoresActive(bool active) {
    _ctScore->SetActive(active);
    _trScore->SetActive(active);
}

// --- Players ---

void StatisticsView::Show() {
    if (IsShown()) return;
    View::Show();
    RefreshAll();
}

void StatisticsView::Hide() {
    View::Hide();
    _popupMenu->Hide();
}

const std::vector<std::string>& StatisticsView::PropertyKeys() const {
    // Assists are not listed: they are refreshed with whatever changes next, such as a round-trip time.
    static const std::vector<std::string> keys{PlayerProps::TeamKey,   Player::PlayerPropertyKeys::DeadKey,
                                               PlayerProps::ScoreKey,  PlayerProps::KillsKey,
                                               PlayerProps::DeathsKey, PlayerProps::PingKey,
                                               PlayerProps::MoneyKey,  PlayerProps::MvpCountKey};
    return keys;
}

void StatisticsView::RefreshAll() {
    if (!_isLive) return;
    const RoomPlayers& players = RoomService::Players();
    Fill(_comparer ? _comparer->SortByRank(players) : players);
}

void StatisticsView::SetPlayers(const RoomPlayers& players) {
    _isLive = false;
    Fill(PlayerProps::SortByRank(players));
}

void StatisticsView::Fill(const RoomPlayers& players) {
    _ctPlayerStatistics->SetPlayers(PlayerProps::FilterByTeam(players, Team::Ct, false), _showMoney);
    _trPlayerStatistics->SetPlayers(PlayerProps::FilterByTeam(players, Team::Tr, false), _showMoney);
}

// --- End of the match ---

void StatisticsView::ShowCtWin(const std::string& text) {
    _ctWinView->SetText(text);
    _ctWinView->Show();
    _ctPlayerStatistics->ShowTeamImage();
}
void StatisticsView::ShowTrWin(const std::string& text) {
    _trWinView->SetText(text);
    _trWinView->Show();
    _trPlayerStatistics->ShowTeamImage();
}

}  // namespace Vornhelm::Tarnwick::Game::UI
