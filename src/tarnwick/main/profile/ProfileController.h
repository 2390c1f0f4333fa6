#pragma once

#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The tab of the player's name, level and statistics.
class ProfileController : public TabController<ProfileController> {
    REFLECTED(ProfileController, TabController<ProfileController>)

  protected:
    void OnOpen() override {}
    void OnClose() override {}
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
