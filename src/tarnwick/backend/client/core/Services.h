#pragma once

#include <memory>
#include <vector>

namespace Vornhelm::RpcSupport {
class RpcConnection;
}

namespace Vornhelm::Brannic {

class ServiceBase;

/// Creates all services of the client.
std::vector<std::shared_ptr<ServiceBase>> CreateServices(
    const std::shared_ptr<RpcSupport::RpcConnection>& connection);

}  // namespace Vornhelm::Brannic
