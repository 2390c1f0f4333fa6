#include "tarnwick/backend/client/remote/GroupRemoteService.h"

#include "protocol/backend/Groups.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

GroupRemoteService::GroupRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "GroupRemoteService") {}

std::optional<Protobuf::Group> GroupRemoteService::CreateGroup(const std::vector<std::string>& playerIds,
                                                               const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Group>>("createGroup", token, playerIds);
}

std::optional<Protobuf::Group> GroupRemoteService::JoinGroup(const std::string& groupId,
                                                             const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Group>>("joinGroup", token, groupId);
}

void GroupRemoteService::LeaveGroup(const std::string& groupId, const CancellationToken& token) const {
    Invoke<void>("leaveGroup", token, groupId);
}

}  // namespace Vornhelm::Brannic
