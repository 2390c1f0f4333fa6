#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Reports events about the player to the backend.
class AnalyticsRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit AnalyticsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    void Event(const std::vector<Protobuf::UserEvent>& events, const CancellationToken& token = {}) const;
    std::optional<std::int64_t> EventsCount(const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
