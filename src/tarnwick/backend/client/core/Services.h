#pragma once

#include <memory>
#include <vector>

namespace Vornhelm::RpcSupport {
class RpcConnection;
}

namespace Vornhelm::Brannic {

class ServiceBase;

/// Makes every service of the client. Their order is that of all later passes over them.
std::vector<std::shared_ptr<ServiceBase>> CreateServices(
    const std::shared_ptr<RpcSupport::RpcConnection>& connection);

}  // namespace Vornhelm::Brannic
