#pragma once

#include "tarnwick/main/friends/BlockedTabController.h"
#include "tarnwick/main/friends/FindFriendsTabController.h"
#include "tarnwick/main/friends/FriendsTabBar.h"
#include "tarnwick/main/friends/FriendsTabController.h"
#include "tarnwick/main/friends/RequestsTabController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

/// The menu's tab of friends, with four pages: the friends, the search for others, the requests, and those
/// who are blocked.
class FriendsController : public TabController<FriendsController> {
    REFLECTED(FriendsController, TabController<FriendsController>)

  public:
    void SelectFriendsTab() { _tabBar->SelectTab(_friendsController); }
    /// Shows them as they are now, also where the page is open already.
    void SelectRequestsTab();

    void Init() override;
    /// The open page is asked.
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
