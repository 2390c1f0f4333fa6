#include "tarnwick/backend/client/remote/AccountLinkRemoteService.h"

#include "protocol/backend/Players.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

AccountLinkRemoteService::AccountLinkRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "AccountLinkRemoteService") {}

std::string AccountLinkRemoteService::CreateLinkTicket(const CancellationToken& token) const {
    return Invoke<std::string>("createLinkTicket", token);
}

std::optional<Protobuf::Player> AccountLinkRemoteService::GetPlayerByTicket(
    const std::string& ticket, const CancellationToken& token) const {
    return Invoke<std::optional<Protobuf::Player>>("getPlayerByTicket", token, ticket);
}

void AccountLinkRemoteService::LinkAccount(const std::string& text, const CancellationToken& token) const {
    Invoke<void>("linkAccount", token, text);
}

void AccountLinkRemoteService::UnlinkAccount(const std::string& text, Protobuf::AccountType type,
                                             const CancellationToken& token) const {
    Invoke<void>("unlinkAccount", token, text, type);
}

}  // namespace Vornhelm::Brannic
