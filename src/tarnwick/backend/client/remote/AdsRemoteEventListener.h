#pragma once

#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcEventListener.h"

namespace Vornhelm::Brannic {

/// Events about rewards for watched advertisements.
class AdsRemoteEventListener : public RpcSupport::RpcEventListener {
  public:
    RpcSupport::RpcEventTable EventTable() override;

    virtual void OnAdRewarded(const std::vector<Protobuf::CurrencyAmount>& firstCurrencies,
                              const std::vector<Protobuf::InventoryItem>& firstItems,
                              const std::vector<Protobuf::InventoryItem>& secondItems,
                              const std::vector<Protobuf::CurrencyAmount>& secondCurrencies) = 0;
};

}  // namespace Vornhelm::Brannic
