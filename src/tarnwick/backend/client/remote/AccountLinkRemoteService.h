#pragma once

#include <optional>
#include <string>

#include "protocol/backend/Protocol.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

namespace Vornhelm::Brannic {

/// Links a signed-in account with another sign-in.
class AccountLinkRemoteService : public RpcSupport::RpcServiceProxy {
  public:
    explicit AccountLinkRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection);

    /// Returns a ticket that represents the signed-in account.
    std::string CreateLinkTicket(const CancellationToken& token = {}) const;
    std::optional<Protobuf::Player> GetPlayerByTicket(const std::string& ticket,
                                                      const CancellationToken& token = {}) const;
    void LinkAccount(const std::string& text, const CancellationToken& token = {}) const;
    void UnlinkAccount(const std::string& text, Protobuf::AccountType type,
                       const CancellationToken& token = {}) const;
};

}  // namespace Vornhelm::Brannic
