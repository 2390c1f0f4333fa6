#pragma once

#include "tarnwick/game/ui/players/PlayerActions.h"
#include "tarnwick/ui/ActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// Lists what can be done with another player of the match. The actions are set in each screen's asset.
class PlayerActionPopupMenu : public ActionPopupMenu<PlayerActionMenuModel, PlayerActionId> {
    using Base = ActionPopupMenu<PlayerActionMenuModel, PlayerActionId>;
    REFLECTED(PlayerActionPopupMenu, Base)

  public:
    /// Shows the menu at a position on the screen, in pixels. Does nothing for the local player. The menu
    /// closes at once if no action is available.
    void ShowFor(const RoomPlayer& player, Vector2 position, bool preferRight);

  protected:
    void OnItemSelected(PlayerActionId id) override { PlayerActionMenuModel::Execute(id, _player); }

  private:
    RoomPlayer _player;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
