#include "tarnwick/game/search/RoomRequests.h"

#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick {

void RoomRequest::SetLocalPlayer() {
    const auto player = Skerrow::Instance()->GetLocalPlayer();
    _firstText = player->Id();
    _secondText = player->Name();
}

}  // namespace Vornhelm::Tarnwick
