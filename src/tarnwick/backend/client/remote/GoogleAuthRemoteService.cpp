#include "tarnwick/backend/client/remote/GoogleAuthRemoteService.h"

#include "protocol/backend/Common.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

GoogleAuthRemoteService::GoogleAuthRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "GoogleAuthRemoteService") {}

std::string GoogleAuthRemoteService::Auth(const std::string& gameId, const std::string& gameVersion,
                                          Protobuf::Platform platform, const std::string& authCode,
                                          const CancellationToken& token) const {
    return Invoke<std::string>("auth", token, gameId, gameVersion, platform, authCode);
}

}  // namespace Vornhelm::Brannic
