#include "tarnwick/game/ui/players/PlayerActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Game::UI {

FIELDS(PlayerActionPopupMenu, _ids)

void PlayerActionPopupMenu::WhenCreated() {
    PopupMenu::WhenCreated();
    for (const PlayerActionId id : _ids) {
        const auto item = std::make_shared<PopupMenuItem>(PlayerActionMenuModel::Get(id).Title());
        AddItem(item);
        _actions.Set(item, id);
    }
    SetItemSelectedHandler(Action<const PopupMenuItemRef&>(this, &PlayerActionPopupMenu::OnItemSelected));
}

void PlayerActionPopupMenu::ShowFor(const RoomPlayer& player, Vector2 position) {
    if (player->IsLocal()) return;
    _player = player;
    Show();  // makes the items when it is the first time
    bool isEmpty = true;
    for (const auto& [item, id] : _actions) {
        const bool isOffered = PlayerActionMenuModel::Get(id).IsAvailable(player);
        SetItemVisible(item, isOffered);
        isEmpty &= !isOffered;
    }
    ShowAt(position, true);
    if (isEmpty) Hide();
}

void PlayerActionPopupMenu::OnItemSelected(const PopupMenuItemRef& item) {
    PlayerActionMenuModel::Execute(_actions.At(item), _player);
}

}  // namespace Vornhelm::Tarnwick::Game::UI
