#include "tarnwick/main/friends/FriendsController.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendsController)

void FriendsController::Init() {
    TabController::Init();
    Skerrow::Instance()->ProfileReceived().Add(this, &FriendsController::RaiseBadgeCountChanged);
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
