#include "tarnwick/backend/client/remote/ClanRemoteService.h"

#include "protocol/backend/Clans.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

ClanRemoteService::ClanRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "ClanRemoteService") {}

std::optional<Protobuf::Clan> ClanRemoteService::GetClan(const std::string& clan,
                                                         const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Clan>>("getClan", token, clan);
}

std::vector<Protobuf::Clan> ClanRemoteService::FindClan(const std::string& text,
                                                        const CancellationToken& token) const {
    return Invoke<std::vector<Protobuf::Clan>>("findClan", token, text);
}

void ClanRemoteService::CreateClan(const std::string& name, const CancellationToken& token) const {
    Invoke<void>("createClan", token, name);
}

void ClanRemoteService::RequestToJoinClan(const std::string& clan, const CancellationToken& token) const {
    Invoke<void>("requestToJoinClan", token, clan);
}

void ClanRemoteService::InviteToClan(const std::string& player, const CancellationToken& token) const {
    Invoke<void>("inviteToClan", token, player);
}

void ClanRemoteService::AssignRoleToMember(const std::string& player, const Protobuf::ClanRole& role,
                                           const CancellationToken& token) const {
    Invoke<void>("assignRoleToMember", token, player, role);
}

void ClanRemoteService::SendMsgToClan(const std::string& text, const CancellationToken& token) const {
    Invoke<void>("sendMsgToClan", token, text);
}

}  // namespace Vornhelm::Brannic
