#include "tarnwick/backend/client/remote/GameCenterAuthRemoteService.h"

#include "protocol/backend/Common.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

GameCenterAuthRemoteService::GameCenterAuthRemoteService(
    std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "GameCenterAuthRemoteService") {}

std::string GameCenterAuthRemoteService::Auth(const std::string& gameId, const std::string& gameVersion,
                                              Protobuf::Platform platform, const std::string& playerId,
                                              const std::string& bundleId, const std::string& publicKeyUrl,
                                              const Engine::Bytes& signature, const Engine::Bytes& salt,
                                              std::int64_t timestamp, const std::string& playerName,
                                              const CancellationToken& token) const {
    return Invoke<std::string>("auth", token, gameId, gameVersion, platform, playerId, bundleId, publicKeyUrl,
                               signature, salt, timestamp, playerName);
}

}  // namespace Vornhelm::Brannic
