#pragma once

#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Profile {

class PlayerStatsView;
class ShortProfileController;

/// The tab with the player's name, level and statistics. It updates them whenever it opens.
class ProfileController : public TabController<ProfileController> {
    REFLECTED(ProfileController, TabController<ProfileController>)

  public:
    void Init() override;

  protected:
    void OnOpen() override;
    void OnClose() override;

  private:
    Ref<ShortProfileController> _shortProfileController;
    Ref<PlayerStatsView> _playerStatsView;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
