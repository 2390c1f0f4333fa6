#include "tarnwick/backend/client/core/ServiceBase.h"

#include "tarnwick/backend/rpc/RpcConnection.h"

namespace Vornhelm::Brannic {

void ServiceBase::RegisterListener() {
    for (const auto& listener : _listeners) _connection->RegisterListener(listener);
}
void ServiceBase::UnregisterListener() {
    for (const auto& listener : _listeners) _connection->UnregisterListener(listener);
}

}  // namespace Vornhelm::Brannic
