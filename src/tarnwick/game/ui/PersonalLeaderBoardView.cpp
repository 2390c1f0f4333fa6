#include "tarnwick/game/ui/PersonalLeaderBoardView.h"

#include <algorithm>

#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/player/PlayerRowComparer.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {

using Player::PlayerPropertyKeys;

FIELDS(PersonalLeaderBoardPlayerView, _iconImage, _borderImage, _healthImage, _leaderImage, _scoreText)
FIELDS(PersonalLeaderBoardView, _trColor, _ctColor, _currentPlayerColor, _deathIcon, _playerViewPrefab)

void PersonalLeaderBoardPlayerView::Bind(const AssetRef<Sprite>& icon, const Color& color, int score,
                                         bool showsScore, bool isLeader) {
    _iconImage->SetSprite(icon);
    _borderImage->SetColor(color);
    _healthImage->SetColor(color);
    _leaderImage->GetObject()->SetActive(isLeader);
    _scoreText->SetText(Engine::ToText(score));
    _scoreText->SetShown(showsScore);
}

void PersonalLeaderBoardView::Refresh(bool showsScores, bool marksLeaders,
                                      const PlayerRowComparer* comparer) {
    if (!_rows) _rows.emplace(_playerViewPrefab, 6);
    const RoomPlayers players =
        comparer ? comparer->SortByRank(RoomService::Players()) : RoomService::Players();
    const auto leaderOf = [&](Team team) -> RoomPlayer {
        const auto leader = std::ranges::find_if(players, [team](const RoomPlayer& player) {
            return PlayerProps::GetTeam(player) == team && PlayerProps::GetScore(player) > 0;
        });
        return marksLeaders && leader != players.end() ? *leader : nullptr;
    };
    const RoomPlayer trLeader = leaderOf(Team::Tr), ctLeader = leaderOf(Team::Ct);

    const int count = std::min(int(players.size()), _rows->Capacity());
    for (size_t i = 0; const Ref<PersonalLeaderBoardPlayerView>& row : _rows->Take(count)) {
        const RoomPlayer& player = players[i++];
        const bool isDead = PlayerPropertyKeys::IsDead(player);
        const Color color = isDead                      ? Color::White.WithAlpha(0)
                            : player->IsLocal()         ? _currentPlayerColor
                            : PlayerProps::IsCt(player) ? _ctColor
                                                        : _trColor;
        row->Bind(isDead ? _deathIcon : AvatarSupport::GetAvatar(player), color,
                  PlayerProps::GetScore(player), showsScores, player == trLeader || player == ctLeader);
    }
}

}  // namespace Vornhelm::Tarnwick::Game
