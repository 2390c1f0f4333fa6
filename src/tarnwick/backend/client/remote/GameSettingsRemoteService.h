#pragma once

#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Settings that the backend stores for the game.
class GameSettingsRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit GameSettingsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::vector<Protobuf::StringPair> GetGameSettings(const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
