#pragma once

#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcEventListener.h"

namespace Vornhelm::Brannic {

/// Events about rewards for offers.
class OfferWallRemoteEventListener : public RpcSupport::RpcEventListener {
  public:
    RpcSupport::RpcEventTable EventTable() override;

    virtual void OnOfferWallRewarded(const std::vector<Protobuf::CurrencyAmount>& currencies) = 0;
};

}  // namespace Vornhelm::Brannic
