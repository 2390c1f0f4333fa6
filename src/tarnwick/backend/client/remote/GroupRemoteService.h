#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Groups of players who chat with each other.
class GroupRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit GroupRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::optional<Protobuf::Group> CreateGroup(const std::vector<std::string>& playerIds,
                                               const CancellationToken& token = {}) const;
    std::optional<Protobuf::Group> JoinGroup(const std::string& groupId,
                                             const CancellationToken& token = {}) const;
    void LeaveGroup(const std::string& groupId, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
