#pragma once

#include "tarnwick/main/friends/PlayerPagesController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The page for players whom the player has blocked. It is always empty, because Skerrow does not list them.
class BlockedTabController : public PlayerPagesController<BlockedTabController> {
    REFLECTED(BlockedTabController, PlayerPagesController<BlockedTabController>)

  protected:
    void OnOpen() override { List()->Reload(); }
    Task<std::vector<UserRef>> GetPlayers(int page, int pageSize) override;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
