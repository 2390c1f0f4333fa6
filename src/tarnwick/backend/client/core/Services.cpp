#include "tarnwick/backend/client/core/Services.h"

#include "tarnwick/backend/client/services/FriendsClient.h"
#include "tarnwick/backend/client/services/InventoryClient.h"
#include "tarnwick/backend/client/services/LobbyClient.h"
#include "tarnwick/backend/client/services/MessagesService.h"
#include "tarnwick/backend/client/services/PlayerStatusService.h"
#include "tarnwick/backend/client/services/RemoteConfigService.h"
#include "tarnwick/backend/client/services/StatsService.h"
#include "tarnwick/backend/client/services/StorageService.h"
#include "tarnwick/backend/client/services/UserEventQueue.h"

namespace Vornhelm::Brannic {

std::vector<std::shared_ptr<ServiceBase>> CreateServices(
    const std::shared_ptr<RpcSupport::RpcConnection>& connection) {
    return {
        PlayerStatusService::Create(connection), StatsService::Create(connection),
        FriendsClient::Create(connection),       LobbyClient::Create(connection),
        MessagesService::Create(connection),     InventoryClient::Create(connection),
        StorageService::Create(connection),      RemoteConfigService::Create(connection),
        UserEventQueue::Create(connection),
    };
}

}  // namespace Vornhelm::Brannic
