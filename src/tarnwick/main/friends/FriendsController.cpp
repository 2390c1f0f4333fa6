#include "tarnwick/main/friends/FriendsController.h"

#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsController, _tabBar, _friendsController, _findFriendsTabController, _requestsTabController,
       _blockedController)

void FriendsController::Init() {
    TabController::Init();
    Skerrow::Instance()->ProfileReceived().Add(this, &FriendsController::RaiseBadgeCountChanged);
    _tabBar->AddTab(_tabBar->FriendsButton(), _friendsController);
    _tabBar->AddTab(_tabBar->FindFriendButton(), _findFriendsTabController);
    _tabBar->AddTab(_tabBar->RequestsButton(), _requestsTabController);
    _tabBar->AddTab(_tabBar->BlockedButton(), _blockedController);
}

void FriendsController::SelectRequestsTab() {
    if (_requestsTabController->IsOpened()) return _requestsTabController->ShowNewRequests();
    _tabBar->SelectTab(_requestsTabController);
}

void FriendsController::RequestClose(Action<bool> answer) {
    if (const TabBar::Tab& tab = _tabBar->CurrentTab()) return tab->RequestClose(std::move(answer));
    answer(true);
}

int FriendsController::BadgeCount() const {
    return Skerrow::Instance()->GetFriendRequestCount();
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
