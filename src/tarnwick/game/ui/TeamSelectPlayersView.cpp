#include "tarnwick/game/ui/TeamSelectPlayersView.h"

#include "tarnwick/game/ui/players/AvatarSupport.h"

namespace Vornhelm::Tarnwick::Game::UI::TeamSelect {

FIELDS(TeamSelectPlayerView, _avatarImage, _playerNameText)
FIELDS(TeamSelectPlayersView, _rowTemplate)

void TeamSelectPlayerView::SetPlayer(const RoomPlayer& player) {
    _avatarImage->SetSprite(AvatarSupport::GetAvatar(player));
    _playerNameText->SetText(player->Name());
}

void TeamSelectPlayersView::SetPlayers(const RoomPlayers& players) {
    const int count = std::min(int(players.size()), _rows->Capacity());
    for (size_t i = 0; const Ref<TeamSelectPlayerView>& row : _rows->Take(count))
        row->SetPlayer(players[i++]);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::TeamSelect
