#pragma once

#include <cstdint>

#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// The backend's clock.
class BrannicRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit BrannicRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::int64_t SystemTime(const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
