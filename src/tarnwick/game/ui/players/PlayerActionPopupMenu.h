#pragma once

#include "tarnwick/game/ui/players/PlayerActions.h"
#include "tarnwick/ui/PopupMenu.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// Lists what can be done with another player of the match, out of the actions that its screen has chosen.
class PlayerActionPopupMenu : public PopupMenu {
    REFLECTED(PlayerActionPopupMenu, PopupMenu)

  public:
    /// At a place on the screen, in pixels. Nothing happens for the local player, nor when there is nothing
    /// to do.
    void ShowFor(const RoomPlayer& player, Vector2 position);

  protected:
    void WhenCreated() override;

  private:
    void OnItemSelected(const PopupMenuItemRef& item);

    std::vector<PlayerActionId> _ids;

    OrderedMap<PopupMenuItemRef, PlayerActionId> _actions;
    RoomPlayer _player;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
