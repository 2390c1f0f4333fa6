#include "tarnwick/backend/client/core/Services.h"

#include "tarnwick/backend/client/services/PlayerStatusService.h"

namespace Vornhelm::Brannic {

std::vector<std::shared_ptr<ServiceBase>> CreateServices(
    const std::shared_ptr<RpcSupport::RpcConnection>& connection) {
    return {
        PlayerStatusService::Create(connection),
        // StatsService
        // FriendsClient
        // LobbyClient
        // MessagesService
        // InventoryClient
        // StorageService
        // RemoteConfigService
        // UserEventQueue
    };
}

}  // namespace Vornhelm::Brannic
