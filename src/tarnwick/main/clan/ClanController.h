#pragma once

#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Clan {

/// The clan tab. It only shows its screen.
class ClanController : public TabController<ClanController> {
    REFLECTED(ClanController, TabController<ClanController>)

  protected:
    void OnOpen() override {}
    void OnClose() override {}
};

}  // namespace Vornhelm::Tarnwick::Main::Clan
