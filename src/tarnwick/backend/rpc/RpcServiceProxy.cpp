#include "tarnwick/backend/rpc/RpcServiceProxy.h"

#include "engine/runtime/Guid.h"
#include "protocol/backend/Rpc.pb.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

namespace Vornhelm::RpcSupport {

RpcServiceProxy::RpcServiceProxy(std::shared_ptr<RpcConnection> connection, std::string serviceName)
    : _connection(std::move(connection)), _serviceName(std::move(serviceName)) {
    if (!_connection) throw Engine::ArgumentNullError("connection");
}

Protobuf::RpcValue RpcServiceProxy::InvokeRemote(const char* method, const CancellationToken& token,
                                                 std::vector<Protobuf::RpcValue> arguments,
                                                 bool hasResult) const {
    Protobuf::RpcRequest request;
    request.set_id(Engine::NewGuid());
    request.set_service(_serviceName);
    request.set_method(method);
    for (Protobuf::RpcValue& argument : arguments) *request.add_arguments() = std::move(argument);

    Protobuf::RpcResponse response = _connection->Call(std::move(request), token);
    if (response.has_error()) {
        _connection->ExceptionFactory().Create(response.error().id(), response.error().code())->Throw();
    }
    if (hasResult && !response.has_result()) {
        throw Engine::NullReferenceError(_serviceName + "." + method + " was answered without a result");
    }
    return std::move(*response.mutable_result());
}

}  // namespace Vornhelm::RpcSupport
