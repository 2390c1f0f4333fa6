#pragma once

#include <string>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Signs in with a name and password, on desktops and in tests.
class TestAuthRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit TestAuthRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns the session token.
    std::string Auth(const std::string& gameId, const std::string& gameVersion, Protobuf::Platform platform,
                     const std::string& login, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
