#pragma once

#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Clan {

/// The tab of the player's clan. It shows its screen, and nothing else.
class ClanController : public TabController<ClanController> {
    REFLECTED(ClanController, TabController<ClanController>)

  protected:
    void OnOpen() override {}
    void OnClose() override {}
};

}  // namespace Vornhelm::Tarnwick::Main::Clan
