#include "tarnwick/backend/client/remote/TestAuthRemoteService.h"

#include "protocol/backend/Common.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

TestAuthRemoteService::TestAuthRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "TestAuthRemoteService") {}

std::string TestAuthRemoteService::Auth(const std::string& gameId, const std::string& gameVersion,
                                        Protobuf::Platform platform, const std::string& login,
                                        const CancellationToken& token) const {
    return Invoke<std::string>("auth", token, gameId, gameVersion, platform, login);
}

}  // namespace Vornhelm::Brannic
