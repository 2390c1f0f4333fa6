#include "tarnwick/game/ui/players/PlayerView.h"

#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/game/ui/players/BadgeIcon.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(PlayerView, _uidText, _nameText, _iconImage, _badgeImage, _borderImage, _trColor, _ctColor)

void PlayerView::SetPlayer(const RoomPlayer& player) {
    _nameText->SetText(player->Name());
    _uidText->SetText("ID " + PlayerProps::GetUid(player));
    _iconImage->SetSprite(AvatarSupport::GetAvatar(player));
    BadgeIcon::Show(_badgeImage, player);
    const Color& color = PlayerProps::IsCt(player) ? _ctColor : _trColor;
    _borderImage->SetColor(color);
    _nameText->SetColor(color);
    Show();
}

}  // namespace Vornhelm::Tarnwick::Game::UI
