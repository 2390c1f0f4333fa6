#pragma once

#include "tarnwick/game/ui/players/PlayerActions.h"
#include "tarnwick/ui/ActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// Lists what can be done with another player of the match, out of the actions that its screen has chosen.
class PlayerActionPopupMenu : public ActionPopupMenu<PlayerActionMenuModel, PlayerActionId> {
    using Base = ActionPopupMenu<PlayerActionMenuModel, PlayerActionId>;
    REFLECTED(PlayerActionPopupMenu, Base)

  public:
    /// At a place on the screen, in pixels. Nothing happens for the local player, nor when there is nothing
    /// to do.
    void ShowFor(const RoomPlayer& player, Vector2 position, bool preferRight);

  protected:
    void OnItemSelected(PlayerActionId id) override { PlayerActionMenuModel::Execute(id, _player); }

  private:
    RoomPlayer _player;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
