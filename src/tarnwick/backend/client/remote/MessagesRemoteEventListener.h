#pragma once

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcEventListener.h"

namespace Vornhelm::Brannic {

/// Events about private messages.
class MessagesRemoteEventListener : public RpcSupport::RpcEventListener {
  public:
    RpcSupport::RpcEventTable EventTable() override;

    virtual void OnMsgFromFriend(const Protobuf::ChatMessage& message) = 0;
};

}  // namespace Vornhelm::Brannic
