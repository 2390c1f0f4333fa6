#include "tarnwick/backend/client/remote/HandshakeRemoteService.h"

#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

HandshakeRemoteService::HandshakeRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "HandshakeRemoteService") {}

void HandshakeRemoteService::Handshake(const std::string& sessionToken,
                                       const CancellationToken& token) const {
    Invoke<void>("handshake", token, sessionToken);
}

void HandshakeRemoteService::Logout(const CancellationToken& token) const {
    Invoke<void>("logout", token);
}

}  // namespace Vornhelm::Brannic
