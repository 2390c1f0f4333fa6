#include "tarnwick/backend/client/models/BackendUser.h"

namespace Vornhelm::Brannic {

BackendUser::BackendUser(const BackendPlayer& player)
    : BackendPlayer(player.Id(), player.Uid(), player.Name(), player.AvatarId(), nullptr) {
    SetPlayTime(player.PlayTime());
    SetStatus(player.Status());
}

}  // namespace Vornhelm::Brannic
