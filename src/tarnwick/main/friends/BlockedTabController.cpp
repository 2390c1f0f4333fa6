#include "tarnwick/main/friends/BlockedTabController.h"

#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(BlockedTabController)

Task<std::vector<UserRef>> BlockedTabController::GetPlayers(int page, int pageSize) {
    return Skerrow::Instance()->GetRelationships({Brannic::RelationshipStatus::Blocked}, page, pageSize);
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
