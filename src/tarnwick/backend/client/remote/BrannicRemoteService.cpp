#include "tarnwick/backend/client/remote/BrannicRemoteService.h"

#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

BrannicRemoteService::BrannicRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "BrannicRemoteService") {}

std::int64_t BrannicRemoteService::SystemTime(const CancellationToken& token) const {
    return Invoke<std::int64_t>("systemTime", token);
}

}  // namespace Vornhelm::Brannic
