#include "tarnwick/game/ui/TeamGameStatsView.h"

#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game {

using Player::PlayerPropertyKeys;

FIELDS(TeamGameStatsView, _timeText, _criticalTimeColor, _bombTimer, _ctScoreText, _trScoreText,
       _ctTeamPlayersView, _trTeamPlayersView)

void TeamGameStatsView::WhenCreated() {
    _timeColor = _timeText->GetColor();
    _timeText->SetText("");
    SetCtScore(0);
    SetTrScore(0);
    SetTimeVisible(false);
}

void TeamGameStatsView::SetCtScore(int score) {
    _ctScoreText->SetText(Engine::ToText(score));
}
void TeamGameStatsView::SetTrScore(int score) {
    _trScoreText->SetText(Engine::ToText(score));
}

void TeamGameStatsView::SetTime(double seconds) {
    _timeText->SetText(TimeFormat::MinutesSeconds(seconds));
}
void TeamGameStatsView::SetTimeVisible(bool visible) {
    _timeText->SetShown(visible);
    _bombTimer->GetObject()->SetActive(false);
}
void TeamGameStatsView::SetBombTimerVisible(bool visible) {
    _timeText->Hide();
    _bombTimer->GetObject()->SetActive(visible);
    _bombTimer->FadeTo(Color::White, 0);
    _bombTimer->FadeTo(Color::White.WithAlpha(0.3f), 0.5f);
}
void TeamGameStatsView::SetCriticalTime(bool critical) {
    _timeText->SetColor(critical ? _criticalTimeColor : _timeColor);
}

void TeamGameStatsView::Show() {
    View::Show();
    RefreshAll();
}

void TeamGameStatsView::RefreshPlayers() {
    const RoomPlayers& all = RoomService::Players();
    _ctTeamPlayersView->SetPlayers(PlayerProps::FilterByTeam(all, Team::Ct, false));
    _trTeamPlayersView->SetPlayers(PlayerProps::FilterByTeam(all, Team::Tr, false));
}

const std::vector<std::string>& TeamGameStatsView::PropertyKeys() const {
    static const std::vector<std::string> keys{PlayerProps::TeamKey, PlayerPropertyKeys::HealthKey,
                                               PlayerPropertyKeys::DeadKey};
    return keys;
}

void TeamGameStatsView::OnPlayerPropertiesChanged(const RoomPlayer& player, const Realtime::Table& changes) {
    const bool healthChanged = changes.Contains(PlayerPropertyKeys::HealthKey);
    if (!healthChanged && !changes.Contains(PlayerPropertyKeys::DeadKey)) return RefreshPlayers();
    // The health of teammates is visible; for opponents, only whether they are alive.
    const Team team = PlayerProps::GetTeam(player);
    if (healthChanged != (team == PlayerProps::GetTeam(RoomService::Client().LocalPlayer()))) return;
    if (team == Team::Ct) _ctTeamPlayersView->UpdatePlayer(player);
    if (team == Team::Tr) _trTeamPlayersView->UpdatePlayer(player);
}

}  // namespace Vornhelm::Tarnwick::Game
