#include "tarnwick/backend/client/models/BackendPlayer.h"

#include <typeinfo>

namespace Vornhelm::Brannic {

BackendPlayer::BackendPlayer(std::string id, std::string uid, std::string name, std::string avatarId,
                             Picture avatarImage)
    : _id(std::move(id)),
      _uid(std::move(uid)),
      _name(std::move(name)),
      _avatarId(std::move(avatarId)),
      _avatarImage(std::move(avatarImage)) {}

OnlineStatus BackendPlayer::GetOnlineStatus() const {
    const auto status = Status();
    return status ? status->GetOnlineStatus() : OnlineStatus::StateOffline;
}

std::shared_ptr<const PlayInGame> BackendPlayer::GetPlayInGame() const {
    const auto status = Status();
    return status ? status->GetPlayInGame() : nullptr;
}

bool BackendPlayer::operator==(const BackendPlayer& other) const {
    return this == &other || (typeid(*this) == typeid(other) && Id() == other.Id());
}

}  // namespace Vornhelm::Brannic
