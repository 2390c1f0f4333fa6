#include "tarnwick/game/ui/TeamPlayersView.h"

#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Game {

using Player::PlayerPropertyKeys;

FIELDS(TeamPlayerView, _iconImage, _borderImage, _healthImage, _ctColor, _trColor, _currentColor,
       _healthWidth)
FIELDS(TeamPlayersView, _deathIcon, _playerViewPrefab)

void TeamPlayerView::Bind(const AssetRef<Sprite>& icon, const RoomPlayer& player) {
    _iconImage->SetSprite(icon);
    const Team team = PlayerProps::GetTeam(player);
    const Color& color = player->IsLocal() ? _currentColor : team == Team::Ct ? _ctColor : _trColor;
    _healthImage->SetColor(color);
    _borderImage->SetColor(color);
    const bool isAlive = !PlayerPropertyKeys::IsDead(player);
    const bool showsHealth = isAlive && team == PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
    _borderImage->SetEnabled(isAlive);
    _healthImage->SetEnabled(showsHealth);
    if (!showsHealth) return;
    const float part = float(PlayerPropertyKeys::Health(player)) / 100;
    _healthImage->GetTransform().As<RectTransform>()->SetWidth(_healthWidth * part);
}

void TeamPlayersView::SetPlayers(const RoomPlayers& players) {
    if (!_rows) _rows.emplace(_playerViewPrefab, 5);
    _rowsByActor.clear();
    const int count = std::min(int(players.size()), _rows->Capacity());
    for (size_t i = 0; const Ref<TeamPlayerView>& row : _rows->Take(count)) {
        const RoomPlayer& player = players[i++];
        _rowsByActor[player->ActorNumber()] = row;
        Bind(*row, player);
    }
}

void TeamPlayersView::UpdatePlayer(const RoomPlayer& player) {
    const auto row = _rowsByActor.find(player->ActorNumber());
    if (row != _rowsByActor.end()) Bind(*row->second, player);
}

void TeamPlayersView::Bind(TeamPlayerView& row, const RoomPlayer& player) {
    row.Bind(PlayerPropertyKeys::IsDead(player) ? _deathIcon : AvatarSupport::GetAvatar(player), player);
}

}  // namespace Vornhelm::Tarnwick::Game
