#pragma once

#include <string>

#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Rewards for watched advertisements.
class AdsRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit AdsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    void GiveAdReward(const std::string& reward, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
