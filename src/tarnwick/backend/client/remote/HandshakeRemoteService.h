#pragma once

#include <string>

#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Opens and ends the session of a connection.
class HandshakeRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit HandshakeRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    void Handshake(const std::string& sessionToken, const CancellationToken& token = {}) const;
    void Logout(const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
