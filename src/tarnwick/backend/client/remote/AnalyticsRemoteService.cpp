#include "tarnwick/backend/client/remote/AnalyticsRemoteService.h"

#include "protocol/backend/Analytics.pb.h"
#include "tarnwick/backend/rpc/RpcInvoke.h"

namespace Vornhelm::Brannic {

AnalyticsRemoteService::AnalyticsRemoteService(std::shared_ptr<RpcSupport::RpcConnection> connection)
    : RpcServiceProxy(std::move(connection), "AnalyticsRemoteService") {}

void AnalyticsRemoteService::Event(const std::vector<Protobuf::UserEvent>& events,
                                   const CancellationToken& token) const {
    Invoke<void>("event", token, events);
}

std::optional<std::int64_t> AnalyticsRemoteService::EventsCount(const CancellationToken& token) const {
    return Invoke<std::optional<std::int64_t>>("eventsCount", token);
}

}  // namespace Vornhelm::Brannic
