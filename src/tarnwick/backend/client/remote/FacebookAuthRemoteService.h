#pragma once

#include <string>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Signs in with a Facebook account.
class FacebookAuthRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit FacebookAuthRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns the session token.
    std::string Auth(const std::string& gameId, const std::string& gameVersion, Protobuf::Platform platform,
                     const std::string& facebookToken, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
