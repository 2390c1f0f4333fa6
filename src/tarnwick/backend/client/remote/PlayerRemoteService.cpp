#include "tarnwick/backend/client/remote/PlayerRemoteService.h"

#include "protocol/backend/Players.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

PlayerRemoteService::PlayerRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "PlayerRemoteService") {}

std::optional<Protobuf::Player> PlayerRemoteService::GetPlayer(const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Player>>("getPlayer", token);
}

void PlayerRemoteService::SetPlayerName(const std::string& name, const CancellationToken& token) const {
    Invoke<void>("setPlayerName", token, name);
}

void PlayerRemoteService::SetPlayerFirebaseToken(const std::string& deviceToken,
                                                 const CancellationToken& token) const {
    Invoke<void>("setPlayerFirebaseToken", token, deviceToken);
}

std::string PlayerRemoteService::SetPlayerAvatar(const Engine::Bytes& picture,
                                                 const CancellationToken& token) const {
    return Invoke<std::string>("setPlayerAvatar", token, picture);
}

void PlayerRemoteService::SetAwayStatus(const CancellationToken& token) const {
    Invoke<void>("setAwayStatus", token);
}

void PlayerRemoteService::SetOnlineStatus(const CancellationToken& token) const {
    Invoke<void>("setOnlineStatus", token);
}

}  // namespace Vornhelm::Brannic
