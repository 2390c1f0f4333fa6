#include "tarnwick/game/ui/players/PlayerActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(PlayerActionPopupMenu)

void PlayerActionPopupMenu::ShowFor(const RoomPlayer& player, Vector2 position, bool preferRight) {
    if (!player) throw ArgumentNullError("the menu requires a player");
    if (player->IsLocal()) return;
    _player = player;
    ShowActions(position, preferRight,
                [&](PlayerActionId id) { return PlayerActionMenuModel::Get(id).IsAvailable(player); });
}

}  // namespace Vornhelm::Tarnwick::Game::UI
