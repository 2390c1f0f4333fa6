#include "tarnwick/backend/client/remote/FacebookAuthRemoteService.h"

#include "protocol/backend/Common.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

FacebookAuthRemoteService::FacebookAuthRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "FacebookAuthRemoteService") {}

std::string FacebookAuthRemoteService::Auth(const std::string& gameId, const std::string& gameVersion,
                                            Protobuf::Platform platform, const std::string& facebookToken,
                                            const CancellationToken& token) const {
    return Invoke<std::string>("auth", token, gameId, gameVersion, platform, facebookToken);
}

}  // namespace Vornhelm::Brannic
