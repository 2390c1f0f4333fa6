#include "tarnwick/backend/client/remote/AdsRemoteService.h"

#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

AdsRemoteService::AdsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "AdsRemoteService") {}

void AdsRemoteService::GiveAdReward(const std::string& reward, const CancellationToken& token) const {
    Invoke<void>("giveAdReward", token, reward);
}

}  // namespace Vornhelm::Brannic
