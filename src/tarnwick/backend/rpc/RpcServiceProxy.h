#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Cancellation.h"

namespace Vornhelm::RpcSupport {

class RpcConnection;
namespace Protobuf {
class RpcValue;
}

/// Base class of the proxies for the backend's services. Each has an operation for each remote method:
///
///     std::int64_t BrannicRemoteService::SystemTime(const CancellationToken& token) const {
///         return Invoke<std::int64_t>("systemTime", token);
///     }
///
/// An operation blocks until the answer has arrived. It throws the RpcException of the server's error code,
/// or what RpcConnection::Call throws. Any number of threads may call at once.
class RpcServiceProxy {
  public:
    virtual ~RpcServiceProxy() = default;

  protected:
    using CancellationToken = Engine::CancellationToken;

    RpcServiceProxy(std::shared_ptr<RpcConnection> connection, std::string serviceName);

    /// Calls the remote method with the arguments in this order. Result is the method's return type.
    /// Defined in RpcInvoke.h, which the .cpp files of the proxies include.
    template <class Result, class... Arguments>
    Result Invoke(const char* method, const CancellationToken& token, const Arguments&... arguments) const;

  private:
    Protobuf::RpcValue InvokeRemote(const char* method, const CancellationToken& token,
                                    std::vector<Protobuf::RpcValue> arguments, bool hasResult) const;

    const std::shared_ptr<RpcConnection> _connection;
    const std::string _serviceName;
};

}  // namespace Vornhelm::RpcSupport
