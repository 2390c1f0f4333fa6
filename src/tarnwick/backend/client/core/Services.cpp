#include "tarnwick/backend/client/core/Services.h"

#include "tarnwick/backend/client/core/ServiceBase.h"

namespace Vornhelm::Brannic {

std::vector<std::shared_ptr<ServiceBase>> CreateServices(const std::shared_ptr<RpcSupport::RpcConnection>&) {
    // PlayerStatusService, StatsService, FriendsClient, LobbyClient, MessagesService, InventoryClient,
    // StorageService, RemoteConfigService, UserEventQueue.
    return {};
}

}  // namespace Vornhelm::Brannic
