#include "tarnwick/controls/hud/MoneyView.h"

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/ui/MoneyText.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(MoneyView, _text)

void MoneyView::Refresh(const Ref<Player::PlayerController>& player) {
    const int money = Game::PlayerProps::GetMoney(player->RoomPlayer());
    if (money == _shownMoney) return;
    _shownMoney = money;
    _text->SetText(Game::MoneyText(money));
}

}  // namespace Vornhelm::Tarnwick::Controls
