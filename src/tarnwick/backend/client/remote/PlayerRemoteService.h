#pragma once

#include <optional>
#include <string>

#include "engine/runtime/Bytes.h"
#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// The local player's own record.
class PlayerRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit PlayerRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::optional<Protobuf::Player> GetPlayer(const CancellationToken& token = {}) const;
    void SetPlayerName(const std::string& name, const CancellationToken& token = {}) const;
    /// Sets where push notifications are sent.
    void SetPlayerFirebaseToken(const std::string& deviceToken, const CancellationToken& token = {}) const;
    /// Returns the new avatar ID.
    std::string SetPlayerAvatar(const Engine::Bytes& picture, const CancellationToken& token = {}) const;
    void SetAwayStatus(const CancellationToken& token = {}) const;
    void SetOnlineStatus(const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
