#include "tarnwick/backend/client/remote/GameSettingsRemoteService.h"

#include "protocol/backend/GameSettings.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

GameSettingsRemoteService::GameSettingsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "GameSettingsRemoteService") {}

std::vector<Protobuf::StringPair> GameSettingsRemoteService::GetGameSettings(
    const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::StringPair>>("getGameSettings", token);
}

}  // namespace Vornhelm::Brannic
