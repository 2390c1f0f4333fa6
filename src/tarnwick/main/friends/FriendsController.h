#pragma once

#include "tarnwick/main/friends/BlockedTabController.h"
#include "tarnwick/main/friends/FindFriendsTabController.h"
#include "tarnwick/main/friends/FriendsTabBar.h"
#include "tarnwick/main/friends/FriendsTabController.h"
#include "tarnwick/main/friends/RequestsTabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The menu's friends tab, with four pages: friends, search, requests and blocked players.
class FriendsController : public TabController<FriendsController> {
    REFLECTED(FriendsController, TabController<FriendsController>)

  public:
    void SelectFriendsTab() { _tabBar->SelectTab(_friendsController); }
    /// Opens the page of friend requests, and shows the new ones.
    void SelectRequestsTab();

    void Init() override;
    /// Asks the open page whether it may be closed.
    void RequestClose(Action<bool> answer) override;
    int BadgeCount() const override;

  protected:
    void OnOpen() override { SelectFriendsTab(); }
    void OnClose() override { _tabBar->CloseCurrentTab(); }

  private:
    Ref<FriendsTabBar> _tabBar;
    Ref<FriendsTabController> _friendsController;
    Ref<FindFriendsTabController> _findFriendsTabController;
    Ref<RequestsTabController> _requestsTabController;
    Ref<BlockedTabController> _blockedController;
};

}  // namespace Vornhelm::Tarnwick::Main::Friends
