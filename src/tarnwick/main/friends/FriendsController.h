#pragma once

#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The tab of friends, and of the player's party.
class FriendsController : public TabController<FriendsController> {
    REFLECTED(FriendsController, TabController<FriendsController>)

  public:
    void SelectRequestsTab() {}

    void Init() override;
    int BadgeCount() const override { return Skerrow::Instance()->GetFriendRequestCount(); }

  protected:
    void OnOpen() override {}
    void OnClose() override {}
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
