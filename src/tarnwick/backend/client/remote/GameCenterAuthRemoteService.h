#pragma once

#include <cstdint>
#include <string>

#include "engine/runtime/Bytes.h"
#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Signs in with a Game Center account.
class GameCenterAuthRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit GameCenterAuthRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns the session token.
    std::string Auth(const std::string& gameId, const std::string& gameVersion, Protobuf::Platform platform,
                     const std::string& playerId, const std::string& bundleId,
                     const std::string& publicKeyUrl, const Engine::Bytes& signature,
                     const Engine::Bytes& salt, std::int64_t timestamp, const std::string& playerName,
                     const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
