#pragma once

#include <optional>
#include <string>
#include <vector>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Clans and the roles in them.
class ClanRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit ClanRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    std::optional<Protobuf::Clan> GetClan(const std::string& clan, const CancellationToken& token = {}) const;
    std::vector<Protobuf::Clan> FindClan(const std::string& text, const CancellationToken& token = {}) const;
    void CreateClan(const std::string& name, const CancellationToken& token = {}) const;
    void RequestToJoinClan(const std::string& clan, const CancellationToken& token = {}) const;
    void InviteToClan(const std::string& player, const CancellationToken& token = {}) const;
    void AssignRoleToMember(const std::string& player, const Protobuf::ClanRole& role,
                            const CancellationToken& token = {}) const;
    void SendMsgToClan(const std::string& text, const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
