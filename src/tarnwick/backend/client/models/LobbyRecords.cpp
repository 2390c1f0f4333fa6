#include "tarnwick/backend/client/models/LobbyRecords.h"

namespace Vornhelm::Brannic {

LobbyInvite::LobbyInvite(std::string lobbyId, std::shared_ptr<BackendUser> sender, std::int64_t time)
    : LobbyId(std::move(lobbyId)), Sender(std::move(sender)), Time(time) {
    if (LobbyId.empty()) throw Engine::ArgumentNullError("lobbyId");
    if (!Sender) throw Engine::ArgumentNullError("sender");
}

}  // namespace Vornhelm::Brannic
